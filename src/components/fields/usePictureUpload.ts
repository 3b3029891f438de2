import { onScopeDispose, reactive, ref } from 'vue'
import { ApiError, getImage, showToast, type Picture } from '@/libs/core'
import { upfile } from '@/libs/uploads'
import { whileLoading } from '@/platform/notice'
import { useFiles } from './useFiles'
import { useUploadWarning } from './useUploadWarning'

/**
 * For a field that takes pictures from the person and uploads them into a folder of the service. Their
 * files on the phone last as long as the field.
 */
export function usePictureUpload(appdir: () => string) {
  const keep = useFiles()
  /** Files on the phone by the path that the service gave them: what was just sent is not fetched. */
  const sent = reactive(new Map<string, string>())
  /** Pictures on their way. */
  const waiting = ref<Picture[]>([])
  let gone = false

  useUploadWarning(() => waiting.value.length > 0)
  onScopeDispose(() => (gone = true))

  return {
    sent,
    waiting,

    /** Lets the person pick pictures; a cancelled choice never answers. */
    async pick(count: number): Promise<Picture[]> {
      const pictures = await getImage(count)
      pictures.forEach(({ path }) => keep(path))
      return pictures
    },

    /**
     * Uploads pictures one after the other and hands over the path of each. One that is refused is left
     * out, and the person reads why. Gives whether all went well.
     */
    async store(pictures: Picture[], stored: (path: string) => void): Promise<boolean> {
      pictures.forEach(({ path }) => keep(path))
      waiting.value = [...pictures]
      let refusal = ''
      await whileLoading('图片上传中...', async () => {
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
      })
      if (gone) return false
      if (refusal) showToast(refusal)
      return !refusal
    },
  }
}
