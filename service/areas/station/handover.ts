/*
 * Lets a user find a station by name and apply to become its head, and gives staff a desk to
 * decide. Applications wait in `kept.open`, at most one per user. `requireFreeUser` runs when a
 * user applies and again on approval, since memberships can change in between. An approval hands
 * the station over, fails its open withdrawals and notifies both heads, in that order.
 */
import { PROOFS, type Proof } from '@/areas/station/handoverProofs'
import { area, number, refuse, text } from '../../core/area'
import { db, nextId, onAccountDeletion, publicProfile, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sendNotice } from '../user/notices'
import { failWithdrawal } from '../user/withdrawals'
import { handOver, isBound, pendingWithdrawals } from './members'
import { findByName, findStation, isCertified, stationOfUser, stationById } from './stations'

/** Requests to take over a station whose head can't be reached. Staff decide on the submitted proofs. */

interface Application extends Record<Proof, string> {
  id: number
  station: number
  userid: number
}

const kept = records(() => ({ open: [] as Application[] }))

// Without this, staff could still approve an application whose user is gone.
onAccountDeletion(({ id }) => (kept.open = kept.open.filter(({ userid }) => userid !== id)))

/** Refuses users who already head the station or belong to another one. */
function requireFreeUser(userid: number, station: number) {
  const own = stationOfUser(userid)
  if (own?.userid === userid && own.id === station) refuse('您已经是该粉丝站的站长')
  // Administrators of the requested station may apply, because their own station is the one asked
  // for. Users without a station, or with a refused one that has no online project, aren't bound
  // and pass too.
  if (own?.id !== station && isBound(userid)) refuse('您已经是其他粉丝站的成员')
}

area({
  '/user/site/query': ({ body }) => {
    const words = text(body.query).trim()
    if (words.length < 3) refuse('输入的关键词长度应该大于3个字符')
    const found = findByName(words)
    return found ? { site: { id: found.id, name: found.name } } : {}
  },

  '/user/site/swicher': ({ me, body }) => {
    if (!me.phone) refuse('请先绑定手机号')
    const { id: station, userid } = findStation(number(body.sid)) ?? refuse('粉丝站不存在')
    if (!isCertified(userid)) refuse('粉丝站不存在')
    requireFreeUser(me.id, station)
    // Each proof must be the path of an uploaded file. The first one that isn't ends the request
    // with its own message, before the previous application is replaced.
    const proofs = PROOFS.map(({ name, missing }) => {
      const path = text(body[name])
      return [name, db.files.has(path) ? path : refuse(missing)]
    })
    // A new application replaces the user's previous one.
    kept.open = kept.open.filter((row) => row.userid !== me.id)
    const files = Object.fromEntries(proofs) as Record<Proof, string>
    kept.open.push({ id: nextId('handover', 1), station, userid: me.id, ...files })
  },
})

/**
 * Removes and returns an application. For an unknown id it returns undefined and the list keeps
 * its rows.
 */
const take = (id: string | undefined) => {
  const found = kept.open.find((row) => row.id === Number(id))
  kept.open = kept.open.filter((row) => row !== found)
  return found
}

const nameOf = (userid: number) => publicProfile(userid).nick

addDesk('handovers', {
  title: '粉丝站换届',
  rows: () =>
    kept.open.map(({ id, station, userid }) => ({
      id,
      text: `${nameOf(userid)} 申请成为「${stationById(station).name}」的站长`,
      actions: ['通过', '拒绝'],
    })),
  actions: {
    通过({ id }) {
      const found = kept.open.find((row) => row.id === Number(id))
      if (!found) return
      // Checked before `take`, so if this refuses, the application stays open and staff can still
      // reject it.
      requireFreeUser(found.userid, found.station)
      take(id)
      const station = stationById(found.station)
      // Read before `handOver` changes the head. Afterwards the former head's id would be lost and
      // the second notice would go to the wrong user.
      const before = station.userid
      handOver(
        station,
        db.users.find(({ id }) => id === found.userid)!,
      )
      // Open withdrawals would still go to the account of the former head.
      for (const withdrawal of pendingWithdrawals(station)) {
        failWithdrawal(withdrawal, '粉丝站换届，请重新申请')
      }
      const about = `${nameOf(found.userid)}已成为「${station.name}」的站长`
      sendNotice(found.userid, '粉丝站换届完成', about, '/pages/mine/station/index')
      sendNotice(before, '粉丝站换届完成', about)
    },
    拒绝({ id }) {
      const found = take(id)
      if (found) sendNotice(found.userid, '粉丝站换届未通过', '提交的资料无法证明您的身份')
    },
  },
})
