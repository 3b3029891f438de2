import { useUpload } from '@/components/fields/useUpload'
import { ApiError, showToast, type Picture } from '@/libs/core'
import { uploader } from '@/libs/uploads'

/** The kinds of proofs of a task: what is said when they are missing, on their way, or refused. */
export const PICTURES = {
  missing: '请选择图片',
  loading: '图片上传中...',
  one: '张图片',
  issnap: 1,
}
export const VIDEOS = { missing: '请选择视频', loading: '视频上传中...', one: '个视频', issnap: 0 }

/**
 * For a page that sends proofs. The returned function uploads those of a kind and gives their paths in this
 * order. Without any, or when one is refused, it says so and gives false.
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
