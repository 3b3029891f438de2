import { onScopeDispose, ref } from 'vue'
import { useUploadWarning } from '@/components/fields/useUploadWarning'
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
 * For a page that sends proofs. The returned function uploads those of a kind, one after the other, and gives
 * their paths in this order. Without any, or when one is refused, it says so and gives false.
 */
export function useProofUpload() {
  const isUploading = ref(false)
  let gone = false
  useUploadWarning(() => isUploading.value)
  onScopeDispose(() => (gone = true))

  async function store(files: readonly Picture[], { one, issnap }: typeof PICTURES) {
    const paths: string[] = []
    for (const file of files) {
      try {
        paths.push((await uploader(file, 'detailtask', 0, issnap)).media.thumb)
      } catch (error) {
        const why = (error instanceof ApiError && error.msg) || '上传失败,限制2MB以内哟'
        if (!gone) showToast(`第${paths.length + 1}${one},${why}`)
        return false
      }
      if (gone) return false
    }
    return paths
  }

  return async (files: readonly Picture[], kind: typeof PICTURES): Promise<string[] | false> => {
    if (!files.length) {
      showToast(kind.missing)
      return false
    }
    isUploading.value = true
    try {
      return await whileLoading(kind.loading, () => store(files, kind))
    } finally {
      isUploading.value = false
    }
  }
}
