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
  /** 1 when it stands among the pictures of all stars, too. */
  issquare: number
  quality: number
  original: number
  /** What the camera wrote into it, without the place. */
  attribute: Record<string, unknown>
  tags: StoredTag[]
  /** The path of the file as it was posted; `ads` and `src` are copies for the screen. */
  file?: string
}

export const pictures = records(() => ({
  /** The newest first. */
  list: samplePictures(),
  /** Who has paid for which original, as `userid/id`. */
  bought: new Set<string>(),
}))

export const pictureOf = (id: unknown): StoredPicture =>
  pictures.list.find((row) => row.id === number(id)) ?? refuse('该图片不存在或已删除')
