import { onScopeDispose } from 'vue'
import { getImage, getVideo, showToast, type ApiError, type Picture } from '@/libs/core'
import { releaseFile } from '@/platform/media'

const MEGABYTE = 1024 * 1024

/** For a component that takes files from the person, or makes some: they last as long as the component. */
export function useFiles() {
  const paths = new Set<string>()
  let gone = false
  onScopeDispose(() => {
    gone = true
    paths.forEach(releaseFile)
  })

  /** Keeps the file of a path. */
  function keep(path: string): string {
    if (gone) releaseFile(path)
    else paths.add(path)
    return path
  }

  return {
    keep,

    /** Lets the person pick pictures; a cancelled choice never answers. */
    async pickPictures(count = 1): Promise<Picture[]> {
      const pictures = await getImage(count)
      pictures.forEach(({ path }) => keep(path))
      return pictures
    },

    /** Lets the person pick a video; nothing when it has too many megabytes or cannot be read. */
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
