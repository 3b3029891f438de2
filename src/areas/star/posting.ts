import type { CameraTags } from '@/libs/cameraTags'
import type { Picture } from '@/libs/core'
import type { UploadedMedia } from '@/libs/uploads'
import type { PictureSize } from '@/state/configSrv'
import type { NewPicture } from './mediav2Srv'
import type { PostingQuota } from './minev2Srv'
import type { NewTag } from './tagsSrv'

/** A picture on the page of a new post. */
export interface Draft {
  file: Picture
  lsize: PictureSize
  attribute: CameraTags | null
  marks: string
  issquare: number
  original: number
  tags: NewTag[]
}

/** The most pictures in one post, unless the service says otherwise. */
export const MOST = 16
/** A larger file that a camera has made is of high quality. */
export const LARGE = 10_485_760

export const isExcellent = ({ file, attribute }: Pick<Draft, 'file' | 'attribute'>) =>
  file.size > LARGE && !!attribute

/** The day on which a picture was taken, else today. */
export const dayOf = ({ attribute }: Pick<Draft, 'attribute'>, today: string) =>
  (attribute?.DateTimeOriginal ?? attribute?.DateTime)?.slice(0, 10) || today

/** Why the card at this position takes no picture; nothing when it does. */
export function cardObstacle(
  card: number,
  drafts: readonly (unknown | undefined)[],
  quota?: PostingQuota,
): string | undefined {
  const most = quota?.each || MOST
  if (card > 0 && !drafts[card - 1]) return '请选择图片'
  if (card >= most) return `单次最多允许上传${most}张图片.`
  return quota && card >= quota.lnums ? quota.tips : undefined
}

/** An uploaded picture as it is posted. Tags that nobody has named stay behind. */
export function toPost({ file, tags, ...draft }: Draft, { media }: UploadedMedia): NewPicture {
  return {
    ...draft,
    nsize: file.size,
    ads: media.thumbnail ?? media.thumb,
    src: media.thumb,
    tags: tags.filter(({ name }) => name),
  }
}
