import { ref } from 'vue'
import type { Screenshot } from '@/areas/order/resourceOrderService'
import { useFiles } from '@/components/fields/useFiles'
import { useUpload } from '@/components/fields/useUpload'
import { ApiError, type Picture } from '@/libs/core'
import { upfile } from '@/libs/uploads'
import { usePage } from '@/platform/pages'
import { payByTransfer, type TransferPayment } from './payment'

/**
 * Uploads the screenshot of a transfer. The service reads the transfer number from it. `upfile` doesn't send the same
 * file twice, so it gets a copy: after an upload without a number, the next attempt is a new upload.
 */
async function store(image: Picture): Promise<Screenshot> {
  const { thumb, serialno, msg } = await upfile({ ...image }, 'eftimg')
  if (!thumb || !serialno) throw new ApiError(500, msg || '网络发生抖动,请重试.')
  return { eftimg: thumb, serialno }
}

/**
 * Takes a payment by the screenshot of a transfer, which staff review. `stored` is the uploaded screenshot. A retry uses
 * it again, so that the service recognises the same order.
 */
export function useTransfer(stored?: Screenshot) {
  const { pickPictures } = useFiles()
  const { upload } = useUpload()
  const from = usePage()
  /** The screenshot from the phone. */
  const image = ref<Picture>()

  return {
    image,

    async choose() {
      ;[image.value] = await pickPictures()
      stored = undefined
    },

    /**
     * Submits the order after the screenshot has been uploaded. Returns whether the service accepted the order, or
     * undefined if there was no response.
     */
    async pay(
      order: (screenshot: Screenshot) => ReturnType<TransferPayment['order']>,
      texts: Omit<TransferPayment, 'from' | 'order'>,
    ): Promise<boolean | undefined> {
      stored ??= await upload(texts.waiting, () => store(image.value!))
      const sent = stored
      return sent && payByTransfer({ ...texts, from, order: () => order(sent) })
    },
  }
}
