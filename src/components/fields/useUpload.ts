import { onScopeDispose, ref, shallowRef } from 'vue'
import { ApiError, BUSY, showToast, writeLog } from '@/libs/core'
import { whileLoading } from '@/platform/notice'
import { useLayer } from '@/platform/pages'

/**
 * Uploads files. If the user goes back during an upload, a warning appears first. Going back again leaves the page and
 * discards the result.
 */
export function useUpload() {
  const uploading = shallowRef<Promise<unknown>>()
  const isWarned = ref(false)
  let gone = false
  const left = new Promise<undefined>((resolve) =>
    onScopeDispose(() => {
      gone = true
      resolve(undefined)
    }),
  )

  useLayer(
    () => !!uploading.value && !isWarned.value,
    () => {
      isWarned.value = true
      void whileLoading('文件还在上传，再次返回将放弃上传', () => uploading.value!)
    },
    { unseen: true },
  )

  /**
   * Uploads files one after the other and returns the responses in the same order. Stops at the first error, shows its
   * message and returns undefined. `arrived` is called after each file.
   */
  async function uploadAll<File, Sent>(
    text: string,
    files: readonly File[],
    send: (file: File, index: number) => Promise<Sent>,
    arrived?: (sent: Sent, file: File) => void,
  ): Promise<Sent[] | undefined> {
    async function sendAll() {
      const answers: Sent[] = []
      for (const [index, file] of files.entries()) {
        const sent = await send(file, index)
        if (gone) return undefined
        arrived?.(sent, file)
        answers.push(sent)
      }
      return answers
    }
    const sending = Promise.race([sendAll(), left]).catch((error) => {
      writeLog(3, error)
      showToast(error instanceof ApiError ? error.msg : BUSY)
      return undefined
    })
    isWarned.value = false
    uploading.value = sending
    const answers = await whileLoading(text, () => sending)
    uploading.value = undefined
    return answers
  }

  return {
    uploadAll,

    /** Uploads one file and returns the response. */
    upload: async <Sent>(text: string, send: () => Promise<Sent>): Promise<Sent | undefined> =>
      (await uploadAll(text, [send], (one) => one()))?.[0],
  }
}
