import { computed, ref, type ShallowRef } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { useBusy } from '@/components/useBusy'
import { checkPictures, showMissing, type Missing } from '@/libs/checkForm'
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
    /** Set after the user has accepted the launcher agreement. */
    hclinkszcpro: 1
  }
}

const AGREED = 'hclinkszcpro'
const AGREEMENT: Missing = { name: 'agreed', error: '请同意项目发起者协议' }

interface FormKind<Own extends object> {
  ostype: ProjectKind
  /** Additional fields of this kind: for a new project, and for a stored one. */
  first: () => Own
  from: (project: Project) => Own
  /**
   * Returns the first error, or false if the user has already seen a message. `joined` is the stored project, if it has
   * supporters.
   */
  check: (form: ProjectForm & Own, joined?: Project) => Missing | false | undefined
  /** Reports a missing agreement last, after all errors in the form. */
  agreesLast?: boolean
  /** Converts the form before it is sent. */
  sent?: (form: ProjectForm & Own) => object
  /** Message if the service refuses without a reason. */
  fail?: string
  /** The page to open afterwards; by default, the one where the station manages the project. */
  next?: string
}

/**
 * The form that launches a project, or changes the one in the page's address. The page defines the differences of its
 * kind, and displays the form with `<LaunchForm :of="launch">`.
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
  const { query, below, inFront, leave, replace } = usePage()
  const id = Number(query.id) || 0
  const { busy, run } = useBusy()

  /** The stored project. Undefined for a new one. */
  const project = ref<Project>()
  const agreed = ref(!!getStorage(AGREED))
  const isOnline = computed(() => project.value?.status === ONLINE)
  const isJoined = computed(() => !!project.value?.joinstat)

  async function find(id: number): Promise<(ProjectForm & Own) | false> {
    const found = await idolsSrv.loadDetail({ id, edit: 1 })
    // A project that failed to load must not be edited or sent.
    if (typeof found !== 'object') return false
    project.value = found
    // Title and cover are fixed once the project has supporters. Restore them, because their fields are now disabled.
    if (record.value && isJoined.value) {
      Object.assign(record.value, { title: found.title, ads: found.ads })
    }
    return { ...formOf(found), ...from(found) }
  }
  const { record, state, refusal, load } = useRecord(find, {
    blank: () => ({ ...newForm(now()), ...first() }),
  })

  const isOver = () => isOnline.value && timeStamp() > (project.value!.expire ?? 0)

  /**
   * Deletes the stored goods that were removed from the form. Deletes each only once, even if the form is sent again
   * after a refusal.
   */
  async function deleteGone(goods: GoodsForm[], edits?: number): Promise<boolean> {
    const stored = project.value!
    for (const { id: goodsid } of [...stored.goods]) {
      if (goods.some((row) => row.id === goodsid)) continue
      if (!(await deleteGoods({ yyaid: id, id: goodsid, edits }))) return false
      stored.goods = stored.goods.filter((row) => row.id !== goodsid)
    }
    return true
  }

  /** Stores the project and returns its id. */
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
    /** The project is online, so some options of goods on sale are fixed. */
    isOnline,
    /** The project has supporters, so cover and title are fixed. */
    isJoined,
    agreed,
    busy,
    /** The earliest time that the user can choose. */
    earliest: id ? '2020-01-01 01:01' : newForm(now()).start,
    publish: () =>
      run(async () => {
        const form = record.value!
        if (isOver()) return showToast('该活动已经结束，不再允许修改任何内容')
        const unread = agreed.value ? undefined : AGREEMENT
        const checked = () => check(form, isJoined.value ? project.value : undefined)
        const missing = agreesLast ? (checked() ?? unread) : (unread ?? checked())
        if (missing) return showMissing(missing)
        if (missing !== undefined || !checkPictures()) return
        const stored = await whileLoading('数据处理中...', () => send(form))
        if (!stored) return
        setStorage(AGREED, 1)
        // The user has left the page before the response arrived, so no page shows that the project exists.
        if (!inFront()) showToast('提交成功')
        // An edit normally starts on the `next` page, so go back to it. A link may have opened the form directly.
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
