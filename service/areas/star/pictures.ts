import type { PicturePost, PictureTag } from '@/areas/star/mediav2Srv'
import { number, refuse } from '../../core/area'
import { records } from '../../core/db'
import { samplePictures } from './samplePictures'

/** Pictures that fans post to the community of a star. */

export interface StoredTag extends PictureTag {
  userid: number
}

export interface StoredPicture extends Required<
  Pick<PicturePost, 'id' | 'starid' | 'userid' | 'ads' | 'src' | 'marks' | 'stime'>
> {
  lsize: { width: number; height: number }
  /** 1 if the picture is also shown on the square, the feed of all stars. */
  issquare: number
  quality: number
  original: number
  /** Camera data of the photo, without its location. */
  attribute: Record<string, unknown>
  tags: StoredTag[]
  /** Path of the uploaded original. `ads` and `src` are smaller copies. */
  file?: string
}

export const pictures = records(() => ({
  /** Newest first. */
  list: samplePictures(),
  /** Purchased originals, as `userid/id`. */
  bought: new Set<string>(),
}))

export const pictureOf = (id: unknown, deny: (msg: string) => never = refuse): StoredPicture =>
  pictures.list.find((row) => row.id === number(id)) ?? deny('该图片不存在或已删除')
