import type { Picture } from '@/libs/core'
import { uploader } from '@/libs/uploads'
import { useUpload } from './useUpload'

/** Attachments of a question, an answer or a proof: pictures or one video. */
export interface Attachments {
  /** Paths on the service. */
  pictures: string[]
  /** File on the phone. It is uploaded when the form is submitted. */
  video?: Picture
}

export const nothingAttached = (): Attachments => ({ pictures: [] })

/**
 * Returns a function that uploads the video of a form. It returns the video's path, null without a video, or false if
 * the upload failed.
 */
export function useVideoUpload(appdir: string) {
  const { upload } = useUpload()

  return async (video: Picture | undefined): Promise<string | null | false> => {
    if (!video) return null
    const sent = await upload('视频上传中...', () => uploader(video, appdir))
    return sent ? sent.media.thumb : false
  }
}
