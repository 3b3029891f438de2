import { ref, watch } from 'vue'
import { showToast } from '@/libs/core'
import { useLayer } from '@/platform/pages'

/** Who goes back while files upload is told first, and goes by doing it again. */
export function useUploadWarning(isUploading: () => boolean) {
  const isWarned = ref(false)
  watch(isUploading, () => (isWarned.value = false))
  useLayer(
    () => isUploading() && !isWarned.value,
    () => {
      isWarned.value = true
      showToast('图片还在上传，再次返回将放弃上传')
    },
    { unseen: true },
  )
}
