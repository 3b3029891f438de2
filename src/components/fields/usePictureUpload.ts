import { reactive, ref } from 'vue'
import { ApiError, showToast, type Picture } from '@/libs/core'
import { FailedUpload, InterruptedUpload, upfile } from '@/libs/uploads'
import { useFiles } from './useFiles'
import { useUpload } from './useUpload'

/** Uploads a picture to a folder of the service, and returns its path. */
export type SendPicture = (picture: Picture, appdir: string) => Promise<{ thumb: string }>

/** Picks pictures and uploads them to a folder of the service. */
export function usePictureUpload(appdir: () => string, sendPicture: SendPicture = upfile) {
  const { keep, pickPictures } = useFiles()
  const { isUploading, uploadAll } = useUpload()
  /** Local files by their path on the service. Uploaded pictures are shown from the phone, not downloaded again. */
  const sent = reactive(new Map<string, string>())
  /** Pictures that the service doesn't have yet. After a failure they can be stored again. */
  const waiting = ref<Picture[]>([])

  return {
    sent,
    waiting,
    isUploading,
    pick: pickPictures,

    /**
     * Uploads pictures and calls `stored` with the path of each. Refused pictures are skipped, and the reason is shown.
     * Those that failed stay in `waiting`, and if the connection breaks, also those after them. Returns whether all
     * uploads succeeded.
     */
    async store(pictures: Picture[], stored: (path: string) => void): Promise<boolean> {
      pictures.forEach(({ path }) => keep(path))
      waiting.value = [...pictures]
      let problem = ''
      const withCount = (msg: string) =>
        waiting.value.length ? `还有${waiting.value.length}张图片没有上传,${msg}` : msg
      const send = (picture: Picture) =>
        sendPicture(picture, appdir()).catch((error: ApiError) => {
          const { code, msg } = error
          if (error instanceof InterruptedUpload) throw new ApiError(code, withCount(msg))
          problem = msg
          return error instanceof FailedUpload ? 'failed' : 'refused'
        })
      const answers = await uploadAll('图片上传中...', pictures, send, (answer, { path }) => {
        if (answer === 'failed') return
        waiting.value = waiting.value.filter((picture) => picture.path !== path)
        if (answer === 'refused') return
        sent.set(answer.thumb, path)
        stored(answer.thumb)
      })
      if (answers && problem) showToast(withCount(problem))
      return !!answers && !problem
    },
  }
}
