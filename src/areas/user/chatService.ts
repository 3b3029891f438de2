import { APIPATH, Storage } from '@/libs/config'
import { ask, priceText, succeeded, type Amount } from '@/libs/core'
import { currentPageNavigation, pageUrl } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { CHAT_SUBJECT } from './talkSubjects'

/** User to chat with (`userid`), and the item that the chat is about. */
export interface ChatItem {
  userid: number
  id: number
  idstr?: string
  title?: string
  ads?: string
  price?: Amount
  amount?: Amount
  /** Owner of the item. Defaults to the other party. */
  suserid?: number
}

/** The other party, from the service or from the conversation list. */
export interface ChatUser {
  nick?: string
  avatar?: string
  ename?: string
}

/** Stands in for a user whose account was deleted. The service has no profile of them. */
export const DELETED_USER: ChatUser = { nick: '已注销用户' }

/** Data that the chat page reads from the storage when it opens. */
export interface ChatHandoff {
  userid: number
  touser: ChatUser | null
  reftype: number
  refid: number
  goods?: { title?: string; ads?: string; price: string; link: string; reftype: number }
  /** The other party sells the item, or does the task. */
  isSeller: boolean
}

declare module '@/platform/storage' {
  interface Stored {
    dzChat: ChatHandoff
  }
}

/** Returns an empty text for an item without a price. */
const labelled = (label: string, price: Amount = '') =>
  price === '' ? '' : label + priceText(price)

/** Returns the item card above the chat, with the item's price and page. */
function chatGoods(reftype: number, { idstr, title, ads, price, amount }: ChatItem) {
  const cards: Record<number, { path: string; price: string }> = {
    [CHAT_SUBJECT.TASK]: {
      path: '/pages/skill/detail_task',
      price: labelled('预付款', Number(amount) > 0 ? amount : price),
    },
    [CHAT_SUBJECT.SERVICE]: { path: '/pages/skill/detailv2', price: labelled('预付款', price) },
    [CHAT_SUBJECT.GOODS]: { path: '/pages/market/detail', price: labelled('价格', amount) },
  }
  const card = cards[reftype]
  if (!card) return undefined
  const link = idstr ? pageUrl(card.path, { idstr }) : ''
  return { title, ads, price: card.price, link, reftype }
}

/** Loads the other party's profile. Returns null if the service refuses it, or doesn't answer. */
export async function findChatUser(userid: number): Promise<ChatUser | null> {
  const reply = await ask<{ touser?: ChatUser }>(APIPATH.webim_touser, { userid })
  return succeeded(reply) ? (reply.touser ?? DELETED_USER) : null
}

/**
 * Opens a chat about a task, a service or goods. It opens above the current top page, so a caller that has waited for
 * the item must first check that its own page is still on top. If `touser` is missing, the chat page loads it.
 */
export function go2Chat(reftype: number, item: ChatItem, touser: ChatUser | null = null) {
  const { userid, id: refid, suserid = userid } = item
  const handoff: ChatHandoff = {
    userid,
    touser,
    reftype,
    refid,
    goods: chatGoods(reftype, item),
    isSeller: (suserid === userid) !== (reftype === CHAT_SUBJECT.TASK),
  }
  setStorage(Storage.onChatUser, handoff)
  currentPageNavigation().open('/pages/chat/detail')
}
