import { ApiError, showToast, type Picture } from '@/libs/core'
import { uploader } from '@/libs/uploads'
import { whileLoading } from '@/platform/notice'

/** The kinds of proofs of a task: what is said when they are missing, on their way, or refused. */
export const PICTURES = {
  missing: '请选择图片',
  loading: '图片上传中...',
  one: '张图片',
  issnap: 1,
}
export const VIDEOS = { missing: '请选择视频', loading: '视频上传中...', one: '个视频', issnap: 0 }

/**
 * Uploads the proofs of a kind, one after the other, and gives their paths in this order. Without any, or
 * when one is refused, it says so and gives false.
 */
export async function storeProofs(
  files: readonly Picture[],
  { missing, loading, one, issnap }: typeof PICTURES,
): Promise<string[] | false> {
  if (!files.length) {
    showToast(missing)
    return false
  }
  return whileLoading(loading, async () => {
    const paths: string[] = []
    for (const file of files) {
      try {
        paths.push((await uploader(file, 'detailtask', 0, issnap)).media.thumb)
      } catch (error) {
        const why = (error instanceof ApiError && error.msg) || '上传失败,限制2MB以内哟'
        showToast(`第${paths.length + 1}${one},${why}`)
        return false
      }
    }
    return paths
  })
}
