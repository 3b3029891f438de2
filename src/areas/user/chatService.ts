import { APIPATH, Storage } from '@/libs/config'
import { ask, priceText, succeeded, type Amount } from '@/libs/core'
import { fromHere, pageUrl } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { TALK } from './talkSubjects'

/** Whom the person wants to talk to (`userid`), and about what. */
export interface ChatItem {
  userid: number
  id: number
  idstr?: string
  title?: string
  ads?: string
  price?: Amount
  amount?: Amount
  /** Whose it is; the other party's, if nothing else is said. */
  suserid?: number
}

/** The other party, as the service or the conversation list gives them. */
export interface ChatUser {
  nick?: string
  avatar?: string
  ename?: string
}

/** What the chat page finds in the storage when it opens. */
export interface ChatHandoff {
  userid: number
  touser: ChatUser | null
  reftype: number
  refid: number
  goods?: { title?: string; ads?: string; price: string; link: string; reftype: number }
  /** The other party sells what they talk about, or does the task. */
  isSeller: boolean
}

declare module '@/platform/storage' {
  interface Stored {
    dzChat: ChatHandoff
  }
}

/** Nothing for an item without a price. */
const labelled = (label: string, price: Amount = '') =>
  price === '' ? '' : label + priceText(price)

/** The card over the chat, with the price and the page of what is talked about. */
function chatGoods(reftype: number, { idstr, title, ads, price, amount }: ChatItem) {
  const cards: Record<number, { path: string; price: string }> = {
    [TALK.TASK]: {
      path: '/pages/skill/detail_task',
      price: labelled('预付款', Number(amount) > 0 ? amount : price),
    },
    [TALK.SERVICE]: { path: '/pages/skill/detailv2', price: labelled('预付款', price) },
    [TALK.GOODS]: { path: '/pages/market/detail', price: labelled('价格', amount) },
  }
  const card = cards[reftype]
  if (!card) return undefined
  const link = idstr ? pageUrl(card.path, { idstr }) : ''
  return { title, ads, price: card.price, link, reftype }
}

/** Who the other party is. */
export async function findChatUser(userid: number): Promise<ChatUser | null> {
  const reply = await ask<{ touser?: ChatUser }>(APIPATH.webim_touser, { userid })
  return (succeeded(reply) && reply.touser) || null
}

/**
 * Opens the chat with somebody about a task, a service or goods, from the page in front: who had to wait for the
 * item asks first whether theirs still is. The chat finds out by itself who is not known yet.
 */
export function go2Chat(reftype: number, item: ChatItem, touser: ChatUser | null = null) {
  const { userid, id: refid, suserid = userid } = item
  const handoff: ChatHandoff = {
    userid,
    touser,
    reftype,
    refid,
    goods: chatGoods(reftype, item),
    isSeller: (suserid === userid) !== (reftype === TALK.TASK),
  }
  setStorage(Storage.onChatUser, handoff)
  fromHere().open('/pages/chat/detail')
}
