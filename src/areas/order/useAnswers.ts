import { useFiles } from '@/components/fields/useFiles'
import { useUpload } from '@/components/fields/useUpload'
import { showToast } from '@/libs/core'
import { uploader } from '@/libs/uploads'
import { whileLoading } from '@/platform/notice'
import type { ServiceContact } from '@/state/configSrv'
import { useUserSrv, type OrderAnswer } from '@/state/userSrv'
import { KIND, type LineNeeds, type OrderLine, type Question } from './orderRecord'
import type { OpenOrder } from './useOrder'

/** Staff have accepted the material. The buyer can't change it any more. */
const TAKEN = 1

/** Message after a remark was saved, by order kind. */
const REMARKED: Record<number, string> = {
  [KIND.CUSTOM]: '备注信息提交成功',
  [KIND.RESOURCE]: '备注信息修改成功',
}

const SENDING = '素材上传中...'

export const isTaken = ({ medias }: LineNeeds) => medias?.status === TAKEN

/**
 * Sends the buyer's answers about order lines. Each answer is sent separately, and the line shows it after the service
 * has accepted it. `setRemark` and `setServiceContact` return whether it has.
 */
export function useAnswers({ record: order, change, issegs }: OpenOrder) {
  const userSrv = useUserSrv()
  const { pickPictures, pickVideo } = useFiles()
  const { upload } = useUpload()

  async function answer({ id }: OrderLine, sent: OrderAnswer, shown: LineNeeds) {
    const place = { id: order.value!.id, issegs, itemid: id! }
    if (!(await userSrv.orderAttchs({ ...place, ...sent }))) return false
    const items = order.value?.items.map((line) =>
      line.id === id ? { ...line, attchs: { ...line.attchs, ...shown } } : line,
    )
    change({ items })
    return true
  }

  async function setRemark(line: OrderLine, { key }: Question, val: string) {
    if (!val.trim()) {
      showToast('请输入备注信息')
      return false
    }
    const asked = line.attchs?.remarks ?? []
    const remarks = asked.map((question) =>
      question.key === key ? { ...question, val } : question,
    )
    const values = Object.fromEntries(remarks.map((question) => [question.key, question.val ?? '']))
    const done = await answer(line, { remarks: values }, { remarks })
    if (done) showToast(REMARKED[order.value!.optype]!)
    return done
  }

  async function setServiceContact(line: OrderLine, kefu: ServiceContact) {
    const done = await answer(line, { kefu }, { kefu })
    if (done) showToast('客服选择成功')
    return done
  }

  async function sendMaterial(line: OrderLine) {
    const { size = '', ...needs } = line.attchs ?? {}
    if (isTaken(needs)) return
    const file = size.includes('视频') ? await pickVideo(Infinity) : (await pickPictures())[0]
    const sent = file && (await upload(SENDING, () => uploader(file, 'material')))
    if (!sent) return
    const medias = { status: 0, media: [sent.media.thumb] }
    const store = () => answer(line, { medias: medias.media }, { medias })
    if (await whileLoading(SENDING, store)) showToast('媒体信息上传成功')
  }

  return { setRemark, setServiceContact, sendMaterial }
}
