import type { CameraTags } from '@/libs/cameraTags'
import type { Picture } from '@/libs/core'
import type { UploadedMedia } from '@/libs/uploads'
import type { PictureSize } from '@/state/configSrv'
import type { NewPicture } from './mediav2Srv'
import type { PostingQuota } from './minev2Srv'
import type { NewTag } from './tagsSrv'

/** A picture on the page for new posts. */
export interface Draft {
  file: Picture
  lsize: PictureSize
  attribute: CameraTags | null
  marks: string
  issquare: number
  original: number
  tags: NewTag[]
}

/** Maximum number of pictures in one post, unless the service sends another one. */
export const MOST = 16
/** A camera picture larger than this (bytes) counts as high quality. */
export const LARGE = 10_485_760

export const isExcellent = ({ file, attribute }: Pick<Draft, 'file' | 'attribute'>) =>
  file.size > LARGE && !!attribute

/** Returns the day on which a picture was taken, or today if it is unknown. */
export const dayOf = ({ attribute }: Pick<Draft, 'attribute'>, today: string) =>
  (attribute?.DateTimeOriginal ?? attribute?.DateTime)?.slice(0, 10) || today

/** Returns why the card at this index can't take a picture, or `undefined` if it can. */
export function cardObstacle(
  card: number,
  drafts: readonly (unknown | undefined)[],
  quota?: PostingQuota,
): string | undefined {
  const most = quota?.each || MOST
  if (card > 0 && !drafts[card - 1]) return '请选择图片'
  if (card >= most) return `单次最多允许上传${most}张图片.`
  return quota && card >= quota.lnums ? tipsOf(quota) : undefined
}

/** Returns the message that no more pictures can be posted today. */
export const tipsOf = ({ tips }: PostingQuota) => tips || '今天不能再上传图片了'

/** Converts an uploaded picture to the form in which it is posted. Tags without a name are dropped. */
export function toPost({ file, tags, ...draft }: Draft, { media }: UploadedMedia): NewPicture {
  return {
    ...draft,
    nsize: file.size,
    ads: media.thumbnail ?? media.thumb,
    src: media.thumb,
    tags: tags.filter(({ name }) => name),
  }
}
