import { computed, onScopeDispose, reactive, ref } from 'vue'
import { doFaceVerify, doFaceVerifyCheck, faceCheckNotify } from '@/areas/account/accountService'
import { useUpload } from '@/components/fields/useUpload'
import { useBusy } from '@/components/useBusy'
import { usePopup } from '@/components/popups/usePopup'
import { showToast } from '@/libs/core'
import { stream } from '@/libs/uploads'
import { useTimers } from '@/platform/clock'
import type { CardFields, FaceFields, PluginResult } from '@/platform/identity'
import { showText, whileLoading } from '@/platform/notice'
import type { IdCard } from '@/state/userRecord'
import { cardRefusal, isAlike } from './rules'

const COLLECTING = '用户实名认证身份证件数据资料采集'
const SUBMITTING = '数据提交中...'
const STUCK = '如果卡住请点击下一步.'

/** Texts for each step of the verification. */
const phases = {
  front: { title: '身份证正面', msg: `${COLLECTING},正在执行采集身份证正面照.${STUCK}` },
  confirm: {
    title: '身份证确认',
    msg: '识别的身份姓名/身份ID结果如下,如果识别正确请点击下一步执行采集身份证反面.否则点击取消重新识别.',
  },
  back: { title: '身份证反面', msg: `${COLLECTING},正在执行采集身份证反面照.${STUCK}` },
  ready: { title: '人脸核身检测', msg: `${COLLECTING},点击下一步执行人脸核身检测.${STUCK}` },
  face: { title: '人脸核身检测', msg: `${COLLECTING},正在执行人脸核身检测.${STUCK}` },
} as const

export type Phase = keyof typeof phases

const store = (picture: string) => stream(picture, 'idcard')

interface Options {
  /** The existing record, and its unmasked ID number. */
  card: () => Pick<IdCard, 'status' | 'isverify'> | null
  idno: () => string | undefined
  /** Called after the service has accepted the collected data. */
  submitted: () => void
}

/**
 * Collects the data for a real-name verification: both sides of the ID card, then the face. Each step starts a plug-in
 * of the phone and continues with its result. If a plug-in doesn't respond, the user can start it again.
 */
export function useCapture({ card, idno, submitted }: Options) {
  const { after } = useTimers()
  const { busy: starting, run: start } = useBusy()
  const { busy: submitting, run: submit } = useBusy()
  const { upload: uploadFace } = useUpload()
  const { pop, showPop, hidePop } = usePopup<'steps'>()
  const phase = ref<Phase>('front')
  /** Name and number read from the ID card. */
  const person = reactive({ realname: '', idnostr: '' })
  /** Stored path of the latest picture. */
  const portrait = ref('')
  /** The tap that closes a plug-in may also hit the button behind it, so the next tap is ignored. */
  const shielded = ref(false)
  const resting = ref(false)
  let datas = { name: '', idno: '', front: '', verso: '' }
  let ocrText: Record<string, string | undefined> = {}

  /** Number of the latest plug-in. Results of earlier ones are ignored, and all results once the user has left. */
  let current = 0
  const ignoreAll = () => void current++
  onScopeDispose(ignoreAll)

  /**
   * Shows a step. Returns the callback for its plug-in, and a function that tells whether its result is still needed.
   */
  function begin<Fields>(step: Phase, work: (res: PluginResult<Fields>['res']) => unknown) {
    phase.value = step
    showPop('steps')
    const mine = ++current
    const isWanted = () => mine === current
    const answered = (_: unknown, { res }: PluginResult<Fields>) => {
      if (!isWanted()) return
      shielded.value = true
      void work(res)
    }
    return [answered, isWanted] as const
  }

  async function upload(picture = ''): Promise<string | undefined> {
    const mine = current
    const image = await store(picture)
    return image && mine === current ? image.thumb : undefined
  }

  const readFront = () => start(() => doFaceVerify(1, { sid: 0 }, ...begin('front', takeFront)))

  async function takeFront(res: Partial<CardFields>) {
    const { name = '', address, nation, sex, birth, frontClarity } = res
    const cardNum = res.cardNum || res.idcard || ''
    const refusal = cardRefusal(cardNum, card(), idno())
    if (refusal) return showText(refusal, { duration: 5000 })
    const front = await upload(res.frontFullImg)
    if (!front) return
    datas = { name, idno: cardNum, front, verso: '' }
    ocrText = { cardNum, address, nation, sex, name, birth, frontClarity }
    Object.assign(person, { realname: name, idnostr: cardNum })
    portrait.value = front
    phase.value = 'confirm'
  }

  const readBack = () => start(() => doFaceVerify(2, { sid: 0 }, ...begin('back', takeBack)))

  async function takeBack({ backFullImg, validDate, authority }: Partial<CardFields>) {
    const verso = await upload(backFullImg)
    if (!verso) return
    datas.verso = verso
    Object.assign(ocrText, { validDate, authority })
    phase.value = 'ready'
    after(250, () => pop.value && void checkFace())
  }

  const checkFace = () =>
    start(() => {
      const { name, idno } = datas
      return doFaceVerifyCheck({ name, idno }, ...begin('face', takeFace))
    })

  function takeFace({ similarity, liveRate, userImageString }: Partial<FaceFields>) {
    hidePop()
    phase.value = 'front'
    if (!isAlike(similarity)) return showToast('人脸核身检测匹配度低于50%,请重试.')
    return submit(async () => {
      const picture = `data:image/jpg;base64,${userImageString}`
      const image = await uploadFace(SUBMITTING, () => store(picture))
      if (!image) return
      const { thumb: myself } = image
      portrait.value = myself
      Object.assign(ocrText, { similarity, liveRate })
      const record = { ...datas, myself, similarity: similarity!, ocrText }
      if (await whileLoading(SUBMITTING, () => faceCheckNotify(record))) submitted()
    })
  }

  const steps: Record<Phase, () => unknown> = {
    front: readFront,
    confirm: readBack,
    back: readBack,
    ready: checkFace,
    face: checkFace,
  }

  return {
    pop,
    phase,
    text: computed(() => phases[phase.value]),
    person,
    portrait,
    resting,
    busy: computed(() => starting.value || submitting.value),
    readFront,
    /** Continues with the next step, or restarts a plug-in that doesn't respond. */
    next() {
      if (!shielded.value) return steps[phase.value]()
      resting.value = true
      after(2000, () => (shielded.value = resting.value = false))
    },
    close() {
      hidePop()
      ignoreAll()
    },
  }
}
