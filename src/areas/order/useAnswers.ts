import type { PageRecord } from '@/components/loading/useRecord'
import { ApiError, getImage, getVideo, showToast, writeLog } from '@/libs/core'
import { uploader } from '@/libs/uploads'
import { whileLoading } from '@/platform/notice'
import type { ServiceContact } from '@/state/configSrv'
import { useUserSrv, type OrderAnswer } from '@/state/userSrv'
import type { LineNeeds, OrderLine, OrderRecord, Question } from './orderRecord'

/** With this status staff have taken the material, and it stays. */
const TAKEN = 1

/** Said when the service has a remark, by the kind of the order. */
const REMARKED: Record<number, string> = { 3: '备注信息提交成功', 7: '备注信息修改成功' }

export const isTaken = ({ medias }: LineNeeds) => Number(medias?.status) === TAKEN

/**
 * What the buyer tells about the lines of an order. Each answer goes out on its own, and the line shows
 * it once the service has it. They give whether that is so.
 */
export function useAnswers({ record: order, change }: PageRecord<OrderRecord>) {
  const userSrv = useUserSrv()

  async function answer({ id }: OrderLine, sent: OrderAnswer, shown: LineNeeds) {
    const { id: orderid, issegs } = order.value!
    const place = { id: orderid, issegs, itemid: id! }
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
    const values = Object.fromEntries(remarks.map((question) => [question.key, question.val]))
    const done = await answer(line, { remarks: values }, { remarks })
    if (done) showToast(REMARKED[order.value!.optype]!)
    return done
  }

  async function setSteward(line: OrderLine, kefu: ServiceContact) {
    const done = await answer(line, { kefu }, { kefu })
    if (done) showToast('客服选择成功')
    return done
  }

  async function sendMaterial(line: OrderLine) {
    const { size = '', ...needs } = line.attchs ?? {}
    if (isTaken(needs)) return
    try {
      const [file] = await (size.includes('视频') ? getVideo() : getImage(1))
      const done = await whileLoading('素材上传中...', async () => {
        const { media } = await uploader(file!, 'material')
        const medias = { status: 0, media: [media.thumb] }
        return answer(line, { medias: medias.media }, { medias })
      })
      if (done) showToast('媒体信息上传成功')
    } catch (error) {
      writeLog(3, error)
      if (error instanceof ApiError) showToast(error.msg)
    }
  }

  return { setRemark, setSteward, sendMaterial }
}
