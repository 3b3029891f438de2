import { hideLoading, showLoading } from '@/platform/notice'
import { getImage, showToast, writeLog, type Picture } from './core'

export interface CameraTags {
  Make?: string
  Model?: string
  [tag: string]: unknown
}

/** Lets the person pick a picture and reads what its camera wrote into it. */
export async function getImgInfo(): Promise<{ tempFiles: Picture; data: CameraTags | null }> {
  const [picture] = await getImage(1)
  void showLoading('获取图片信息中')
  try {
    const { default: exifr } = await import('exifr')
    const tags = (await exifr.parse(picture!.path)) as CameraTags | undefined
    void hideLoading()
    return { tempFiles: picture!, data: tags?.Make || tags?.Model ? tags : null }
  } catch (error) {
    writeLog(3, error)
    showToast('读写出现异常')
    // The caller waits for a picture that can be read; like a cancelled choice, this one never comes.
    return new Promise(() => {})
  }
}
