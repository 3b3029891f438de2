import { writeClipboard } from '@/platform/clipboard'
import { appVersion, systemInfo } from '@/platform/device'
import {
  chooseImages,
  chooseVideo,
  pictureSize,
  previewImages,
  releaseFile,
} from '@/platform/media'
import { ApiError } from './apiError'
import { showToast } from './messages'
import { sleep } from './texts'

/** Describes this phone for the sign-in request. */
export function getDeviceInfo() {
  const { platform, screenWidth, screenHeight, imei, uuid, model, vendor } = systemInfo()
  return {
    platform,
    screen: `${screenWidth}*${screenHeight}`,
    imei,
    uuid,
    model,
    version: appVersion.name,
    vendor,
  }
}

export interface Picture {
  path: string
  size: number
}

/** Time (s) to read why a picture was refused. The upload of the others would hide it. */
const READING = 2

/**
 * Lets the user pick pictures. Refuses files that the phone can't show as a picture. The promise stays pending if none
 * is left, or if the user cancels.
 */
export async function getImage(count = 1): Promise<Picture[]> {
  const picked = await chooseImages(count)
  const sizes = await Promise.allSettled(picked.map(({ path }) => pictureSize(path)))
  const pictures = picked.filter((_, index) => sizes[index]!.status === 'fulfilled')
  if (pictures.length < picked.length) {
    for (const picture of picked) if (!pictures.includes(picture)) releaseFile(picture.path)
    showToast('图片格式不支持,请换成JPG或PNG', true)
    await sleep(READING)
  }
  return pictures.length ? pictures : new Promise(() => {})
}

export interface Video extends Picture {
  rtype: 1
  name: string
}

/** Lets the user pick one video. `longest` is its maximum length in seconds. */
export async function getVideo(longest = 60): Promise<Video[]> {
  try {
    const { path, size, name } = await chooseVideo(longest)
    return [{ path, size, rtype: 1, name }]
  } catch {
    throw new ApiError(500, '视频选取处理失败.')
  }
}

/** Shows one or more pictures in full size. */
export function previewImage(urls: string | string[], current = 0) {
  void previewImages([urls].flat(), current)
}

/** Copies a text to the clipboard, and shows whether it worked. */
export async function copyText(text: string, done: string, failed = '复制失败,请重试') {
  showToast((await writeClipboard(text)) ? done : failed)
}
