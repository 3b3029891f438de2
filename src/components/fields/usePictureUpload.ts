import { reactive, ref } from 'vue'
import { showToast, type ApiError, type Picture } from '@/libs/core'
import { upfile } from '@/libs/uploads'
import { useFiles } from './useFiles'
import { useUpload } from './useUpload'

/** Picks pictures and uploads them to a folder of the service. */
export function usePictureUpload(appdir: () => string) {
  const { keep, pickPictures } = useFiles()
  const { uploadAll } = useUpload()
  /** Local files by their path on the service. Uploaded pictures are shown from the phone, not downloaded again. */
  const sent = reactive(new Map<string, string>())
  /** Pictures that are still being uploaded. */
  const waiting = ref<Picture[]>([])

  return {
    sent,
    waiting,
    pick: pickPictures,

    /**
     * Uploads pictures and calls `stored` with the path of each. Refused pictures are skipped, and the reason is shown.
     * Returns whether all uploads succeeded.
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
