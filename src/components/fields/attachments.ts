import { ApiError, getVideo, showToast, type Picture } from '@/libs/core'
import { uploader } from '@/libs/uploads'
import { releaseFile } from '@/platform/media'
import { whileLoading } from '@/platform/notice'

/** What people add to a question, an answer or a proof: their pictures, or one video. */
export interface Attachments {
  /** Paths on the service. */
  pictures: string[]
  /** On the phone, until the form goes out. */
  video?: Picture
}

export const nothingAttached = (): Attachments => ({ pictures: [] })

const LARGEST = 10 * 1024 * 1024

/** Lets the person pick a video; nothing when it is too large or cannot be read. */
export async function pickVideo(): Promise<Picture | undefined> {
  try {
    const [video] = await getVideo()
    if (video!.size <= LARGEST) return video
    releaseFile(video!.path)
    showToast('视频不能大于10M')
  } catch (error) {
    showToast((error as ApiError).msg)
  }
  return undefined
}

/** Uploads the picked video, if there is one. Gives its path, or false when it did not arrive. */
export async function storeVideo(
  video: Picture | undefined,
  appdir: string,
): Promise<string | null | false> {
  if (!video) return null
  try {
    const { media } = await whileLoading('视频上传中...', () => uploader(video, appdir))
    return media.thumb
  } catch (error) {
    showToast(error instanceof ApiError ? error.msg : '图片上传失败,图片限制2MB以内哟')
    return false
  }
}
