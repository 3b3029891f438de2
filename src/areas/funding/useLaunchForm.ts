import { computed, ref, type ShallowRef } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { useBusy } from '@/components/useBusy'
import { showMissing, type Missing } from '@/libs/checkForm'
import { minuteInChina, showToast, timeStamp } from '@/libs/core'
import { now } from '@/platform/clock'
import { whileLoading } from '@/platform/notice'
import { usePage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { applyArtist, deleteGoods, editArtist } from './idolsService'
import { useIdolsSrv } from './idolsSrv'
import { formOf, newForm, type GoodsForm, type ProjectForm } from './launchForm'
import { ONLINE, type Project, type ProjectKind } from './projectRecord'

declare module '@/platform/storage' {
  interface Stored {
    /** Set once somebody has agreed to what launchers agree to. */
    hclinkszcpro: 1
  }
}

const AGREED = 'hclinkszcpro'
const AGREEMENT: Missing = { name: 'agreed', error: '请同意项目发起者协议' }

interface FormKind<Own extends object> {
  ostype: ProjectKind
  /** The fields that this kind has beside those of every form: of a new project, and of a stored one. */
  first: () => Own
  from: (project: Project) => Own
  /**
   * Tells what is missing first, or gives false when the person reads it elsewhere. `joined` is the stored project
   * once people take part in it.
   */
  check: (form: ProjectForm & Own, joined?: Project) => Missing | false | undefined
  /** The agreement is asked for after what is missing in the form, not before it. */
  agreesLast?: boolean
  /** Last touches to what is sent. */
  sent?: (form: ProjectForm & Own) => object
  /** Said when the service refuses without a word. */
  fail?: string
  /** Where the project goes on; its console if nothing else is said. */
  next?: string
}

/**
 * The form that launches a project or changes the one of its address. A page says what its kind has of its
 * own, and draws it in `<LaunchForm :of="launch">`.
 */
export function useLaunchForm<Own extends object>({
  ostype,
  first,
  from,
  check,
  agreesLast,
  sent = (form) => form,
  fail = '申请寄卖活动异常,请稍后再试哟',
  next = 'pages/idols/waiting',
}: FormKind<Own>) {
  const idolsSrv = useIdolsSrv()
  const { query, below, leave, replace } = usePage()
  const id = Number(query.id) || 0
  const { busy, run } = useBusy()

  /** The project as it is stored; none for a new one. */
  const project = ref<Project>()
  const agreed = ref(!!getStorage(AGREED))
  const isOnline = computed(() => Number(project.value?.status) === ONLINE)
  const isJoined = computed(() => Number(project.value?.joinstat) > 0)

  async function find(id: number): Promise<(ProjectForm & Own) | false> {
    const found = await idolsSrv.loadDetail({ id, edit: 1 })
    // What did not come must neither be filled in nor sent.
    if (typeof found !== 'object') return false
    project.value = found
    // Once somebody has joined these are fixed, and what was typed there before could not be put right.
    if (record.value && isJoined.value) {
      Object.assign(record.value, { title: found.title, ads: found.ads })
    }
    return { ...formOf(found), ...from(found) }
  }
  const { record, state, refusal, load } = useRecord(find, {
    blank: () => ({ ...newForm(now()), ...first() }),
  })

  const isOver = () => isOnline.value && timeStamp() > (project.value!.expire ?? 0)

  /** Deletes the stored goods that the form has no more. Each is asked for once, also after a refusal. */
  async function deleteGone(goods: GoodsForm[], edits?: number): Promise<boolean> {
    const stored = project.value!
    for (const { id: goodsid } of [...stored.goods]) {
      if (goods.some((row) => row.id === goodsid)) continue
      if (!(await deleteGoods({ yyaid: id, id: goodsid, edits }))) return false
      stored.goods = stored.goods.filter((row) => row.id !== goodsid)
    }
    return true
  }

  /** Gives the id under which it is stored. */
  async function send(form: ProjectForm & Own) {
    const { goods } = form as { goods?: GoodsForm[] }
    if (id && goods && !isOnline.value && !(await deleteGone(goods, form.edits))) return
    const submit = isOnline.value ? editArtist : applyArtist
    const term = { start: minuteInChina(form.start), expire: minuteInChina(form.expire) }
    return submit({ ...sent({ ...form, ...term }), ostype }, fail)
  }

  return {
    record,
    state,
    refusal,
    load,
    project,
    /** It is online: what people can already buy is fixed. */
    isOnline,
    /** Somebody supports it: cover and title are fixed. */
    isJoined,
    agreed,
    busy,
    /** The earliest time that can be chosen. */
    earliest: id ? '2020-01-01 01:01' : newForm(now()).start,
    publish: () =>
      run(async () => {
        const form = record.value!
        if (isOver()) return showToast('该活动已经结束，不再允许修改任何内容')
        const unread = agreed.value ? undefined : AGREEMENT
        const checked = () => check(form, isJoined.value ? project.value : undefined)
        const missing = agreesLast ? (checked() ?? unread) : (unread ?? checked())
        if (missing) return showMissing(missing)
        if (missing !== undefined) return
        const stored = await whileLoading('数据处理中...', () => send(form))
        if (!stored) return
        setStorage(AGREED, 1)
        // An edit was opened from there, if not by a link.
        const from = below()
        if (from?.path === next && Number(from.query.id) === id) void leave(0)
        else replace(next, { id: stored })
      }),
  }
}

export type Launch<Form extends ProjectForm> = Omit<
  ReturnType<typeof useLaunchForm<object>>,
  'record'
> & { record: Readonly<ShallowRef<Form | undefined>> }
