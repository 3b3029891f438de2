import { onScopeDispose } from 'vue'
import { getImage, getVideo, showToast, type ApiError, type Picture } from '@/libs/core'
import { releaseFile } from '@/platform/media'

const MEGABYTE = 1024 * 1024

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

    /** Lets the user pick pictures. The promise stays pending if they cancel. */
    async pickPictures(count = 1): Promise<Picture[]> {
      const pictures = await getImage(count)
      pictures.forEach(({ path }) => keep(path))
      return pictures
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
