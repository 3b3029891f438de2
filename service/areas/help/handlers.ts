import { isPaid, KIND } from '@/areas/order/orderRecord'
import type { SentTicket } from '@/areas/help/hcenterSrv'
import type { Attached, Reply } from '@/areas/help/ticketRecord'
import {
  area,
  number,
  page,
  refuse,
  refuseAccess,
  text,
  typedText,
  type Call,
} from '../../core/area'
import { art, db, publicProfile } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { toHtml } from '../../core/webPage'
import { projectOf } from '../funding/projects'
import { changeOrder, ownOrder } from '../order/orders'
import { watchesOver } from '../station/council'
import { stationOfUser } from '../station/stations'
import { articles, categories, relevance, wordsIn } from './articles'
import {
  answer,
  callForRuling,
  findTicket,
  findTickets,
  openTicket,
  rate,
  reject,
  reopen,
  repliesTo,
  type StoredReply,
  type StoredTicket,
} from './tickets'

/** Requests for help articles and tickets. */

/**
 * Returns the ticket if the user may see it: as one of its two sides, or as a supervisor of the station that it
 * complains about.
 */
function ticketFor({ me, body }: Call): StoredTicket {
  const ticket = findTicket(({ id }) => id === number(body.eventid))
  const mayRead = ticket && (isSide(ticket, me.id) || watchesOver(me.id, ticket.sid))
  return mayRead ? ticket : refuseAccess('工单不存在')
}

function ownTicket(call: Call): StoredTicket {
  const ticket = ticketFor(call)
  return ticket.userid === call.me.id ? ticket : refuseAccess()
}

/** Returns the attachments of a request. Only pictures and videos that were uploaded here are accepted. */
function attached({ attchs, video }: Record<string, unknown>): Attached {
  const pictures = Array.isArray(attchs) ? attchs.map(text).slice(0, 9) : []
  const isA = (kind: string) => (path: string) => db.files.get(path)?.type.startsWith(kind)
  const film = text(video)
  if (!pictures.every(isA('image/')) || (film && !isA('video/')(film))) refuse('请重新上传附件')
  return { attchs: pictures, video: film }
}

/** Replaces the author's id when a supervisor of the station reads a complaint: the author stays anonymous to them. */
const UNNAMED = -1

const isSide = ({ userid, refuserid }: StoredTicket, viewer: number) =>
  viewer === userid || viewer === refuserid

function toEvent(ticket: StoredTicket, viewer: number): SentTicket {
  const { refunds, userid } = ticket
  return {
    id: ticket.id,
    sn: ticket.sn,
    title: ticket.title,
    data: toHtml(ticket.data),
    attchs: ticket.attchs,
    video: ticket.video,
    status: ticket.status,
    isclose: ticket.isclose,
    isreject: ticket.isreject,
    isclient: ticket.isclient,
    userid: isSide(ticket, viewer) ? userid : UNNAMED,
    refuserid: ticket.refuserid,
    refid: ticket.refid,
    reftype: ticket.reftype,
    addtime: ticket.addtime,
    score: ticket.score,
    refunds: refunds && JSON.stringify(refunds),
    step: ticket.step,
  }
}

function rowOf({ id, title, data, status, addtime, attchs, video, isnew }: StoredTicket) {
  const media = video ? { video } : attchs
  const row = { id, title, data: toHtml(data), status, addtime }
  return { ...row, attchs: media, isview: isnew ? 1 : 0 }
}

const toReply =
  (ticket: StoredTicket, viewer: number) =>
  ({ id, addtime, data, attchs, video, userid }: StoredReply): Reply => {
    const reply = { id, addtime, data: toHtml(data), attchs, video }
    const anoyous = art('bust-in-silhouette')
    if (userid === ticket.userid && !isSide(ticket, viewer)) {
      return { ...reply, userid: UNNAMED, user: { nick: '', avatar: anoyous, anoyous } }
    }
    // Supervisors reply in the name of their own station.
    if (userid && !isSide(ticket, userid)) {
      const { name: site = '', avatar = '' } = stationOfUser(userid) ?? {}
      return { ...reply, userid, user: { nick: site, avatar, anoyous, site } }
    }
    const { nick, avatar } = publicProfile(userid)
    return { ...reply, userid, user: { nick, avatar, anoyous } }
  }

onCorrectedForm({ '/hcenter/event/publish': unchangeable })

area({
  '/hcenter/category': () => ({ categorys: categories }),

  '/hcenter/articles': ({ body, origin }) => {
    const category = number(body.categoryid)
    const asked = text(body.keyword)
    const found = articles
      .filter(({ categoryid }) => !category || categoryid === category)
      .map((article) => ({
        article,
        match: relevance(wordsIn(article), asked),
        titled: relevance(article.title, asked),
      }))
      .filter(({ match }) => match >= 0.5)
      // A match in the title counts twice.
      .sort((one, other) => other.match + other.titled - one.match - one.titled)
      .map(({ article }) => article)
    const rows = page(found, body)
    return {
      articles: rows.map(({ id, title, link }) => ({ id, title, link: link && origin + link })),
    }
  },

  '/hcenter/detail': ({ body }) => ({
    article: articles.find(({ id }) => id === number(body.id)) ?? refuse('文章不存在'),
  }),

  '/hcenter/event/dolist': ({ me, body }) => ({
    list: page(
      findTickets(({ userid }) => userid === me.id).sort((a, b) => b.addtime - a.addtime),
      body,
    ).map(rowOf),
  }),

  '/hcenter/event/detail': (call) => {
    const ticket = ticketFor(call)
    if (ticket.userid === call.me.id) ticket.isnew = false
    return { event: toEvent(ticket, call.me.id) }
  },

  /** Page 1 has the newest replies. Within a page, the oldest reply comes first. */
  '/hcenter/event/replys': (call) => {
    const ticket = ticketFor(call)
    const newest = page(repliesTo(ticket).reverse(), call.body)
    return { list: newest.reverse().map(toReply(ticket, call.me.id)) }
  },

  '/hcenter/event/publish': (call) => {
    const { me, body } = call
    const title = typedText(body.title, 50, '标题')
    const data = typedText(body.data, 1000, '问题内容')
    const categoryid = number(body.categoryid)
    const media = attached(body)
    if (!title) refuse('请填写标题')
    if (!data) refuse('请填写问题内容')
    if (!media.attchs.length && !media.video) refuse('请上传反馈问题的媒体附件')
    if (!categories.some(({ id }) => id === categoryid)) refuse('请选择问题类型')
    const order = number(body.orderid) ? ownOrder(call) : undefined
    if (order?.eventid) refuse('该订单已有工单，请在工单中继续沟通')
    const { attchs, video } = media
    const question = { userid: me.id, title, data, attchs, video: video ?? '', categoryid }
    // Only paid supporters can complain about a station.
    const isSupport = order?.optype === KIND.FUNDING && isPaid(order)
    const sid = isSupport ? projectOf(order.refid).sid : 0
    const ticket = openTicket({ ...question, sid, orderid: order?.id ?? 0 })
    if (order) changeOrder(order, { eventid: ticket.id })
  },

  '/hcenter/event/doreply': (call) => {
    const data = typedText(call.body.data, 1000)
    if (!data) refuse('工单回复内容不允许为空.')
    answer(ticketFor(call), call.me.id, { data, ...attached(call.body) })
  },

  '/hcenter/event/dostatus': (call) => {
    const ticket = ownTicket(call)
    if (number(call.body.isclose)) rate(ticket, number(call.body.score))
    else reopen(ticket)
  },

  '/hcenter/event/reject': (call) => {
    const ticket = ticketFor(call)
    if (ticket.refuserid !== call.me.id) refuseAccess()
    reject(ticket, typedText(call.body.data, 1000))
  },

  '/hcenter/event/notify': (call) => callForRuling(ownTicket(call)),
})
