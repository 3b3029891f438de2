import { onScopeDispose, ref, shallowRef } from 'vue'
import { ApiError, BUSY, showToast, writeLog } from '@/libs/core'
import { whileLoading } from '@/platform/notice'
import { useLayer } from '@/platform/pages'

/**
 * For a component that uploads what people have picked. Who goes back meanwhile is told first, and gives the
 * upload up by doing it again: nothing follows from it then.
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
   * Sends files one after the other, and gives the answers in their order. The first that is refused ends it:
   * the person reads why, and nothing is given. `arrived` hears of each answer at once.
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

    /** Sends one file, and gives the answer. */
    upload: async <Sent>(text: string, send: () => Promise<Sent>): Promise<Sent | undefined> =>
      (await uploadAll(text, [send], (one) => one()))?.[0],
  }
}
