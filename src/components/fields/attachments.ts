import type { Picture } from '@/libs/core'
import { uploader } from '@/libs/uploads'
import { useUpload } from './useUpload'

/** What people add to a question, an answer or a proof: their pictures, or one video. */
export interface Attachments {
  /** Paths on the service. */
  pictures: string[]
  /** On the phone, until the form goes out. */
  video?: Picture
}

export const nothingAttached = (): Attachments => ({ pictures: [] })

/**
 * For a page whose form has a video. The returned function uploads the picked one, if there is one, and gives
 * its path, or false when it did not arrive.
 */
export function useVideoUpload(appdir: string) {
  const { upload } = useUpload()

  return async (video: Picture | undefined): Promise<string | null | false> => {
    if (!video) return null
    const sent = await upload('视频上传中...', () => uploader(video, appdir))
    return sent ? sent.media.thumb : false
  }
}
