import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { ApiError, BUSY, getToken, isInterrupted, showToast, sleep, writeLog } from '@/libs/core'
import { whileLoading } from '@/platform/notice'
import { onShow, useLayer } from '@/platform/pages'

/**
 * Uploads files. If the user goes back during an upload, a warning appears first. Going back again leaves the page and
 * discards the result.
 */
export function useUpload() {
  const running = shallowRef<{ text: string; sending: Promise<unknown> }>()
  const isWarned = ref(false)
  let gone = false
  const left = new Promise<undefined>((resolve) =>
    onScopeDispose(() => {
      gone = true
      resolve(undefined)
    }),
  )

  useLayer(
    () => !!running.value && !isWarned.value,
    () => {
      isWarned.value = true
      void whileLoading('文件还在上传，再次返回将放弃上传', () => running.value!.sending)
    },
    { unseen: true },
  )

  // A page that opens meanwhile, such as the sign-in page, ends the loading message. Without it, the user could send the
  // form before its files have arrived.
  onShow(() => {
    if (!running.value) return
    const { text, sending } = running.value
    isWarned.value = false
    void whileLoading(text, () => sending)
  })

  /** Sends a file. If the sign-in ends meanwhile, continues after the same user has signed in again. */
  async function sendSignedIn<Sent>(send: () => Promise<Sent>): Promise<Sent> {
    while (isInterrupted() && !gone) await sleep(1)
    // If somebody else has signed in, the page was rendered again for them.
    if (gone) throw new Error('user has left')
    const token = getToken()
    try {
      return await send()
    } catch (error) {
      if (token === getToken()) throw error
      return sendSignedIn(send)
    }
  }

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
        const sent = await sendSignedIn(() => send(file, index))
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
    running.value = { text, sending }
    const answers = await whileLoading(text, () => sending)
    running.value = undefined
    return answers
  }

  return {
    isUploading: computed(() => !!running.value),
    uploadAll,

    /** Uploads one file and returns the response. */
    upload: async <Sent>(text: string, send: () => Promise<Sent>): Promise<Sent | undefined> =>
      (await uploadAll(text, [send], (one) => one()))?.[0],
  }
}
