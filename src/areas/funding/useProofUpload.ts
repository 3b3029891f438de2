import { useUpload } from '@/components/fields/useUpload'
import { ApiError, showToast, type Picture } from '@/libs/core'
import { uploader } from '@/libs/uploads'

/** The kinds of proofs for a task, with the messages about missing files, uploads and refusals. */
export const PICTURES = {
  missing: '请选择图片',
  loading: '图片上传中...',
  one: '张图片',
  issnap: 1,
}
export const VIDEOS = { missing: '请选择视频', loading: '视频上传中...', one: '个视频', issnap: 0 }

/**
 * Returns a function that uploads the proofs of one kind and returns their paths in the same order. If there are no
 * files or one is refused, it shows a message and returns false.
 */
export function useProofUpload() {
  const { uploadAll } = useUpload()

  return async (
    files: readonly Picture[],
    { missing, loading, one, issnap }: typeof PICTURES,
  ): Promise<string[] | false> => {
    if (!files.length) {
      showToast(missing)
      return false
    }
    const sent = await uploadAll(loading, files, (file, index) =>
      uploader(file, 'detailtask', 0, issnap).catch(({ code, msg }: ApiError) => {
        throw new ApiError(code, `第${index + 1}${one},${msg}`)
      }),
    )
    return sent ? sent.map(({ media }) => media.thumb) : false
  }
}
