import { ref } from 'vue'
import type { Screenshot } from '@/areas/order/resourceOrderService'
import { useFiles } from '@/components/fields/useFiles'
import { useUpload } from '@/components/fields/useUpload'
import { ApiError, type Picture } from '@/libs/core'
import { upfile } from '@/libs/uploads'
import { usePage } from '@/platform/pages'
import { payByTransfer, type TransferPayment } from './payment'

/** Uploads the screenshot of a transfer, off which the service reads the number. */
async function store(image: Picture): Promise<Screenshot> {
  const { thumb, serialno } = await upfile(image, 'eftimg')
  if (!thumb || !serialno) throw new ApiError(500, '网络发生抖动,请重试.')
  return { eftimg: thumb, serialno }
}

/** For a component that takes a payment by the screenshot of a transfer, which staff then look at. */
export function useTransfer() {
  const { pickPictures } = useFiles()
  const { upload } = useUpload()
  const from = usePage()
  /** As it was picked. */
  const image = ref<Picture>()
  /** As the service has it. It is sent once: the same screenshot again is the same order. */
  let stored: Screenshot | undefined

  return {
    image,

    async choose() {
      ;[image.value] = await pickPictures()
      stored = undefined
    },

    /**
     * Nothing is ordered before the picked screenshot has arrived. Gives whether the order was taken; nothing
     * when the service has not judged it.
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
