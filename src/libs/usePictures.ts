import { onScopeDispose, reactive, ref } from 'vue'
import { releaseFile } from '@/platform/media'
import { hideLoading, showLoading } from '@/platform/notice'
import { ApiError, getImage, showToast, type Picture } from './core'
import { upfile } from './startup'

/**
 * For a field that takes pictures from the person and uploads them into a folder of the service. Their
 * files on the phone last as long as the field.
 */
export function usePictures(appdir: () => string) {
  const files = new Set<string>()
  /** Files on the phone by the path that the service gave them: what was just sent is not fetched. */
  const sent = reactive(new Map<string, string>())
  /** Pictures on their way. */
  const waiting = ref<Picture[]>([])
  let gone = false

  onScopeDispose(() => {
    gone = true
    files.forEach(releaseFile)
    if (waiting.value.length) void hideLoading()
  })

  function keep(picture: Picture) {
    if (gone) releaseFile(picture.path)
    else files.add(picture.path)
  }

  return {
    sent,
    waiting,

    /** Lets the person pick pictures; a cancelled choice never answers. */
    async pick(count: number): Promise<Picture[]> {
      const pictures = await getImage(count)
      pictures.forEach(keep)
      return pictures
    },

    /**
     * Uploads pictures one after the other and hands over the path of each. One that is refused is left
     * out, and the last thing the person reads is why.
     */
    async store(pictures: Picture[], stored: (path: string) => void) {
      pictures.forEach(keep)
      waiting.value = [...pictures]
      void showLoading('图片上传中...')
      let refusal = ''
      for (const picture of pictures) {
        try {
          const { thumb } = await upfile(picture, appdir())
          if (gone) return
          sent.set(thumb, picture.path)
          stored(thumb)
        } catch (error) {
          refusal = error instanceof ApiError ? error.msg : '图片上传失败,图片限制2MB以内哟'
        }
        waiting.value = waiting.value.slice(1)
      }
      if (gone) return
      if (refusal) showToast(refusal)
      else void hideLoading()
    },
  }
}
