import { onScopeDispose } from 'vue'
import { getImage, getVideo, showToast, sleep, type ApiError, type Picture } from '@/libs/core'
import { pictureSize, releaseFile } from '@/platform/media'

const MEGABYTE = 1024 * 1024
/** Time (s) to read why a picture was refused. The upload of the others would hide it. */
const READING = 2

/** Picks files and releases them when the component is unmounted. */
export function useFiles() {
  const paths = new Set<string>()
  let gone = false
  onScopeDispose(() => {
    gone = true
    paths.forEach(releaseFile)
  })

  /** Registers a file to be released with the component. */
  function keep(path: string): string {
    if (gone) releaseFile(path)
    else paths.add(path)
    return path
  }

  return {
    keep,

    /**
     * Lets the user pick pictures. Refuses files that the phone can't show as a picture. The promise stays pending if none
     * is left, or if the user cancels.
     */
    async pickPictures(count = 1): Promise<Picture[]> {
      const picked = await getImage(count)
      picked.forEach(({ path }) => keep(path))
      const sizes = await Promise.allSettled(picked.map(({ path }) => pictureSize(path)))
      const pictures = picked.filter((_, index) => sizes[index]!.status === 'fulfilled')
      if (pictures.length < picked.length) {
        showToast('图片格式不支持,请换成JPG或PNG', 'none', true)
        await sleep(READING)
      }
      return pictures.length ? pictures : new Promise(() => {})
    },

    /** Lets the user pick a video of up to `most` megabytes. Returns undefined if it is too large or unreadable. */
    async pickVideo(most = 10, tooLarge = `视频不能大于${most}M`): Promise<Picture | undefined> {
      try {
        const [video] = await getVideo()
        if (video!.size <= most * MEGABYTE) {
          keep(video!.path)
          return video
        }
        releaseFile(video!.path)
        showToast(tooLarge)
      } catch (error) {
        showToast((error as ApiError).msg)
      }
      return undefined
    },
  }
}
