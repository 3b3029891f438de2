/*
 * Routes for real-name verification, payout accounts and credit recordings, with desks where staff
 * settle what is left open. `/tcface/startocr` hands out a key with which the phone fetches
 * readings from the provider route. `/tcface/startcheck` compares the submitted name and number
 * with the card reading, and `/tcface/result` lets `decide` close the verification. The front of
 * the card must be read before the back and the face, because reading it resets both.
 */
import { checkStatus } from '@/libs/constants'
import { area, refuse, text } from '../../core/area'
import { db, publicProfile } from '../../core/db'
import { addDesk, operator } from '../../core/operator'
import { takeCode } from '../account/codes'
import { requireRight, stationOfUser } from '../station/stations'
import { sendNotice } from '../user/notices'
import {
  decide,
  hasRead,
  identity,
  IN_REVIEW,
  keepRealName,
  openCheck,
  PASSED,
  readFor,
  realNameOf,
  REFUSED,
  type RealName,
} from './identity'

/** Reads a payout account, or the name of its holder. An empty value means no change. */
function changed(value: unknown, error: string): string {
  const given = text(value).trim()
  // A value with `*` is refused as incomplete, so it can't overwrite a full one. 64 characters
  // still pass, 65 don't.
  if (given.includes('*') || given.length > 64) refuse(error)
  return given
}

area({
  '/tcface/startocr': ({ me }) => ({ datas: { key: openCheck(me.id) } }),

  '/tcface/startcheck': ({ me, body }) => {
    if (!hasRead(me.id, body)) refuse('身份信息与识别结果不一致,请重新识别.')
    return { datas: { key: openCheck(me.id) } }
  },

  '/tcface/result': ({ me, body }) => ({ status: decide(me.id, me.phone, body).status }),

  '/user/certify/idcard': ({ me }) => ({ data: realNameOf(me.id) ?? null }),

  // Members of a station change the payout account of the station, which is that of its head.
  '/user/certify/payment': ({ me, body }) => {
    requireRight(me.id, 'F007')
    const alipay = changed(body.alipay, '请输入完整的支付宝账号')
    const aliname = changed(body.aliname, '请输入完整的收款人姓名')
    // Both values are checked first, so a bad one is refused before the code is taken.
    takeCode(body, 'verify', me)
    // A user without a station changes their own record.
    const owner = stationOfUser(me.id)?.userid ?? me.id
    // Spreading an empty string adds no key. With `alipay` given and `aliname` empty, the stored
    // holder name stays.
    keepRealName(owner, { ...(alipay && { alipay }), ...(aliname && { aliname }) })
    if (owner === me.id || !(alipay || aliname)) return
    const msg = `管理员「${me.nickname}」修改了粉丝站的提现支付宝，如非您本人同意，请立即核对`
    sendNotice(owner, '提现账号已变更', msg, '/pages/identity-payment')
  },

  '/user/certify/zmattchs': ({ me, body }) => {
    const zmattchs = text(body.zmattchs)
    if (!db.files.has(zmattchs)) refuse('请上传录屏')
    // Replaces an earlier entry, so a new recording sets the score back to 0 and puts the user up
    // for review again.
    identity.credits.set(me.id, { zmattchs, zmscore: 0, iszmchk: 0 })
  },
})

const nickname = (userid: number) => publicProfile(userid).nick

const review =
  (change: Partial<RealName>, title: string) =>
  ({ id }: Record<string, string>) => {
    const card = realNameOf(Number(id))
    // A missing or already decided record is left alone, so a repeated click neither reverses the
    // decision nor sends a second notice.
    if (card?.status !== IN_REVIEW) return
    Object.assign(card, change)
    sendNotice(card.userid, title, change.remark ?? '您已通过实名认证', '/pages/identity-user')
  }

// The provider that reads ID cards and faces for the phone.
operator.post('/phone/identity/:key/:part', ({ req, json }) => {
  const reading = readFor(req.param('key'), req.param('part'))
  return reading ? json(reading) : json({}, 404)
})

addDesk('identity', {
  title: '实名认证',
  form: { name: '镜头前的姓名', idno: '镜头前的身份证号', similarity: '人脸匹配度 (%)' },
  rows: () =>
    identity.names.map(({ userid, realname, status }) => ({
      id: userid,
      text: `${nickname(userid)} · ${realname} · ${checkStatus[status]?.name}`,
      actions: status === IN_REVIEW ? ['通过', '拒绝'] : [],
    })),
  actions: {
    // Empty fields keep the user's own data.
    对准镜头: (fields) => {
      // The object is replaced as a whole, so submitting an empty form brings back the user's own
      // data and the default similarity.
      identity.camera = Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
    },
    通过: review({ status: PASSED }, '实名认证通过'),
    拒绝: review({ status: REFUSED, remark: '人脸照片不清晰，请重新认证' }, '实名认证未通过'),
  },
})

addDesk('credits', {
  title: '芝麻信用',
  rows: () =>
    [...identity.credits].map(([id, { zmscore }]) => ({
      id,
      text: `${nickname(id)} · ${zmscore || '待审核'}`,
      actions: zmscore ? [] : ['确认 720 分'],
    })),
  actions: {
    '确认 720 分': ({ id }) => {
      const credit = identity.credits.get(Number(id))
      if (credit) Object.assign(credit, { zmscore: 720, iszmchk: 1 })
    },
  },
})
