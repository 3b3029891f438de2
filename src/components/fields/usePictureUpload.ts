import { reactive, ref } from 'vue'
import { ApiError, showToast, type Picture } from '@/libs/core'
import { InterruptedUpload, upfile } from '@/libs/uploads'
import { useFiles } from './useFiles'
import { useUpload } from './useUpload'

/** Picks pictures and uploads them to a folder of the service. */
export function usePictureUpload(appdir: () => string) {
  const { keep, pickPictures } = useFiles()
  const { isUploading, uploadAll } = useUpload()
  /** Local files by their path on the service. Uploaded pictures are shown from the phone, not downloaded again. */
  const sent = reactive(new Map<string, string>())
  /** Pictures that the service doesn't have yet. After an interruption they can be stored again. */
  const waiting = ref<Picture[]>([])

  return {
    sent,
    waiting,
    isUploading,
    pick: pickPictures,

    /**
     * Uploads pictures and calls `stored` with the path of each. Refused pictures are skipped, and the reason is shown.
     * If the connection breaks or the sign-in ends, the others stay in `waiting`. Returns whether all uploads succeeded.
     */
    async store(pictures: Picture[], stored: (path: string) => void): Promise<boolean> {
      pictures.forEach(({ path }) => keep(path))
      waiting.value = [...pictures]
      let refusal = ''
      const send = (picture: Picture) =>
        upfile(picture, appdir()).catch((error: ApiError) => {
          const { code, msg } = error
          if (!(error instanceof InterruptedUpload)) return void (refusal = msg)
          throw new ApiError(code, `还有${waiting.value.length}张图片没有上传,${msg}`)
        })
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
