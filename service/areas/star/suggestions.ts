import {
  GRANTED,
  OPEN,
  PICTURE,
  PLACE,
  PROFILE,
  REFUSED,
  TAG,
  type CaseKind,
  type ReviewCase,
} from '@/areas/star/reviewCase'
import { dateStr } from '@/libs/core/dates'
import { refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, nextId, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sendNotice } from '../user/notices'

/**
 * Suggestions of fans for content that all fans of a star share: changes to a profile, or the deletion of another
 * user's tag or picture. The area that owns the content registers how to apply them.
 */

export interface Suggestion extends ReviewCase {
  userid: number
  /** Id of the star or picture. */
  refid: number
  /** Other users involved, besides the author of the suggestion. */
  concerned: number[]
}

type Grant = (suggestion: Suggestion) => void
const grants = new Map<CaseKind, Grant>()

/** Registers how granted suggestions of a kind are applied. */
export const onGranted = (kind: CaseKind, grant: Grant) => void grants.set(kind, grant)

export const suggestions = records(() => ({
  /** Newest first. */
  list: [] as Suggestion[],
}))

type Asked = Omit<Suggestion, 'id' | 'stime' | 'status' | 'tab'> & { tab?: string }

/** Adds a suggestion. Refuses a repeated one while the first is still open. */
export function suggest(asked: Asked): Suggestion {
  const isSame = ({ status, userid, reftype, refid, title }: Suggestion) =>
    status === OPEN &&
    userid === asked.userid &&
    reftype === asked.reftype &&
    refid === asked.refid &&
    title === asked.title
  // A user may suggest several changes to the same profile.
  if (asked.reftype !== PROFILE && suggestions.list.some(isSame)) {
    refuse('您已提交过，请等待审核结果')
  }
  const made = {
    tab: '',
    ...asked,
    id: nextId('suggestion', 701),
    stime: dateStr(seconds(), 'Y-m-d h:i'),
    status: OPEN,
  }
  suggestions.list.unshift(made as Suggestion)
  return made as Suggestion
}

/** Closes a suggestion by decision of staff or by vote, applies it if granted, and notifies its author. */
export function decide(suggestion: Suggestion, status: typeof GRANTED | typeof REFUSED) {
  if (suggestion.status !== OPEN) return
  suggestion.status = status
  if (status === GRANTED) grants.get(suggestion.reftype)?.(suggestion)
  const outcome = status === GRANTED ? '已通过' : '未通过'
  sendNotice(suggestion.userid, `您的审核建议${outcome}`, suggestion.title, '/pages/star/audit/my')
}

/**
 * Closes the suggestions about a deleted picture or tag. Requests to delete it count as granted, requests to move it as
 * refused.
 */
export function endSuggestionsAbout(picture: number, tag?: number) {
  const isAbout = ({ refid, datas }: Suggestion) =>
    refid === picture && (!tag || (datas.tag as { id: number } | undefined)?.id === tag)
  for (const item of suggestions.list.filter(isAbout)) {
    if (item.reftype === PLACE) decide(item, REFUSED)
    else if (item.reftype === TAG || item.reftype === PICTURE) decide(item, GRANTED)
  }
}

const KINDS = {
  1: '明星资料',
  2: '明星事件',
  [PLACE]: '图片归属',
  [TAG]: '图片标签',
  [PICTURE]: '图片',
}
const STATES = { [OPEN]: '待审核', [GRANTED]: '已通过', [REFUSED]: '已拒绝' }

const decider = (status: typeof GRANTED | typeof REFUSED) => (fields: Record<string, string>) => {
  const found = suggestions.list.find(({ id }) => id === Number(fields.id))
  if (found) decide(found, status)
}

addDesk('suggestions', {
  title: '粉丝的举报与修改建议',
  rows: () =>
    suggestions.list.map(({ id, userid, reftype, title, datas, status }) => ({
      id,
      text: [publicProfile(userid).nick, KINDS[reftype], title, datas.remark, STATES[status]]
        .filter(Boolean)
        .join(' · '),
      actions: status === OPEN ? ['通过', '拒绝'] : [],
    })),
  actions: { 通过: decider(GRANTED), 拒绝: decider(REFUSED) },
})
