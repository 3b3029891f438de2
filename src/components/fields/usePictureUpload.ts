import { reactive, ref } from 'vue'
import { showToast, type ApiError, type Picture } from '@/libs/core'
import { upfile } from '@/libs/uploads'
import { useFiles } from './useFiles'
import { useUpload } from './useUpload'

/** For a field that takes pictures from the person and uploads them into a folder of the service. */
export function usePictureUpload(appdir: () => string) {
  const { keep, pickPictures } = useFiles()
  const { uploadAll } = useUpload()
  /** Files on the phone by the path that the service gave them: what was just sent is not fetched. */
  const sent = reactive(new Map<string, string>())
  /** Pictures on their way. */
  const waiting = ref<Picture[]>([])

  return {
    sent,
    waiting,
    pick: pickPictures,

    /**
     * Uploads pictures and hands over the path of each. One that is refused is left out, and the person
     * reads why. Gives whether all went well.
     */
    async store(pictures: Picture[], stored: (path: string) => void): Promise<boolean> {
      pictures.forEach(({ path }) => keep(path))
      waiting.value = [...pictures]
      let refusal = ''
      const send = (picture: Picture) =>
        upfile(picture, appdir()).catch(({ msg }: ApiError) => void (refusal = msg))
      const answers = await uploadAll('图片上传中...', pictures, send, (image, { path }) => {
        waiting.value = waiting.value.slice(1)
        if (!image) return
        sent.set(image.thumb, path)
        stored(image.thumb)
      })
      if (answers && refusal) showToast(refusal)
      return !!answers && !refusal
    },
  }
}
