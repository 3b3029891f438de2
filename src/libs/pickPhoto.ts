import { readFile } from '@/platform/files'
import { pictureSize, releaseFile } from '@/platform/media'
import { whileLoading } from '@/platform/notice'
import { getImage, showToast, writeLog, type Picture } from './core'
import { readCameraTags, type CameraTags } from './cameraTags'

export interface PickedPicture {
  tempFiles: Picture
  lsize: { width: number; height: number }
  data: CameraTags | null
}

/** Lets the user pick a picture, and reads its camera tags. */
export async function getImgInfo(): Promise<PickedPicture> {
  const [tempFiles] = (await getImage(1)) as [Picture]
  try {
    return await whileLoading('获取图片信息中', async () => {
      const lsize = await pictureSize(tempFiles.path)
      const file = await readFile(tempFiles.path)
      const data = await readCameraTags(new Uint8Array(await file.arrayBuffer()))
      return { tempFiles, lsize, data }
    })
  } catch (error) {
    writeLog(3, error)
    releaseFile(tempFiles.path)
    showToast('读写出现异常')
    // The caller waits for a readable picture. As after a cancelled choice, the promise stays pending.
    return new Promise(() => {})
  }
}
