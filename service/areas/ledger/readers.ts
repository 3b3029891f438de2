import type { Reader } from '@/areas/ledger/billSrv'
import { HOUR, minuteText } from '@/libs/core/dates'
import { area, countOf, number, page, refuse, refuseAccess, text } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, nextId } from '../../core/db'
import { onLeave, stationOfUser, stationById } from '../station/stations'
import { ledgers, NOT_INVITED, ownLedger, readersOf } from './ledgers'

/** Users whom a station has invited to read its ledger, and the invitations. */

const MOST = 100

/** Removes a reader, who can't come back with an earlier invitation. */
function removeReader(sid: number, removed: number) {
  ledgers.readers = ledgers.readers.filter((row) => row.sid !== sid || row.userid !== removed)
  for (const invitation of ledgers.invitations) {
    if (invitation.sid === sid) invitation.removed.push(removed)
  }
}

onLeave((userid, { id }) => removeReader(id, userid))

area({
  /** Invited readers may see the other readers. */
  '/idols/bills/prjUsers': (call) => {
    const { me, body } = call
    const sid = number(body.sid)
    const readers = readersOf(sid)
    if (!readers.some(({ userid }) => userid === me.id)) {
      if (stationOfUser(me.id)?.id !== sid) refuseAccess(NOT_INVITED)
      ownLedger(call, 'P003')
    }
    const list = page(readers, body).map(({ id, userid, times, lsttime }): Reader => {
      const { nick, avatar } = publicProfile(userid)
      const last = lsttime ? minuteText(lsttime) : '未访问'
      return { id, user: { id: userid, nick, avatar }, times, lsttime: last }
    })
    return { list }
  },

  '/idols/bills/inviteLink': (call) => {
    const { body, origin } = call
    const { id: sid } = ownLedger(call, 'P003')
    const code = text(body.code)
    const times = countOf(body.times, '邀请次数')
    const hours = countOf(body.hours, '失效时间')
    if (!times) refuse('邀请次数必须大于0')
    if (!hours) refuse('失效时间必须大于0')
    if (!/^\w{8,}$/.test(code) || ledgers.invitations.some((row) => row.code === code)) {
      refuse('邀请链接生成失败,请重试')
    }
    const expire = seconds() + hours * HOUR
    ledgers.invitations.push({ sid, code, times, expire, removed: [] })
    return { link: `${origin}/#/pages/idols/bill/prjusers?sid=${sid}&s=${code}` }
  },

  /** Users who can already read the ledger don't use up the invitation. */
  '/idols/bills/joinPrjUser': ({ me, body }) => {
    const { id: sid } = stationById(number(body.sid))
    const readers = readersOf(sid)
    if (stationOfUser(me.id)?.id === sid || readers.some(({ userid }) => userid === me.id)) return
    const invitation = ledgers.invitations.find((row) => row.sid === sid && row.code === body.s)
    if (!invitation?.times || invitation.expire <= seconds()) refuse('邀请链接已失效')
    if (invitation.removed.includes(me.id)) refuse('您已被移出，可联系站长重新邀请')
    if (readers.length >= MOST) refuse(`最多可邀请${MOST}人查看`)
    invitation.times--
    ledgers.readers.push({
      id: nextId('ledgerReader', 7801),
      sid,
      userid: me.id,
      times: 0,
      lsttime: 0,
    })
  },

  '/idols/bills/deletePrjUser': (call) => {
    const { id: sid } = ownLedger(call, 'P003')
    const gone = readersOf(sid).find(({ id }) => id === number(call.body.id))
    if (!gone) refuse('监督人不存在')
    removeReader(sid, gone.userid)
  },
})
