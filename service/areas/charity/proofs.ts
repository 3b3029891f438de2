/*
 * Takes proofs of donations made elsewhere, lets staff judge them, and serves the list and the
 * certificates. A submitted proof is stored as a waiting donation in the same records as paid
 * ones; the verdict only changes its status, and the rankings count it once it is verified. Lists
 * and certificates both go through `toRow`, so they show the same goods and the same visible donor
 * name.
 */
import {
  REFUSED,
  VERIFIED,
  WAITING,
  type DonationCertificate,
  type ProofRow,
} from '@/areas/charity/donationRecord'
import { priceText } from '@/libs/core/money'
import { area, number, page, refuse, text } from '../../core/area'
import { db, publicProfile } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { addDesk } from '../../core/operator'
import { starOf } from '../star/stars'
import { sendNotice } from '../user/notices'
import { config } from './catalogue'
import { amountOf, donations, recordDonation } from './donations'
import type { Donation } from './gifts'
import { donorOf } from './rankings'
import { publish, unitsOf } from './units'

/**
 * Donations made elsewhere. Fans submit a proof, and staff verify it. Then the donation counts and has a certificate.
 */

function toRow(donation: Donation): ProofRow {
  const { id, status, gyproject, gyprojects, gyorgs, addtime, ads, orders } = donation
  return {
    id,
    status,
    gyproject,
    gyprojects,
    gyorgs,
    addtime,
    ads,
    goods: donation.goods || priceText(amountOf(donation)),
    nickname: donorOf(donation).nick,
    // Tells the app that the project is in the catalogue. The order number would reveal the donor, so the donation's id
    // is sent. Donations through the market or a campaign may have no project.
    ordstr: gyproject && orders.length ? `${id}` : '',
  }
}

function toCertificate(donation: Donation): DonationCertificate {
  // Takes the values from the row instead of the donation, so that money appears as a price and an
  // anonymous donor stays hidden.
  const { gyprojects, goods, nickname, gyorgs, addtime } = toRow(donation)
  const { star } = starOf(donation.starid)
  const sharetext = `${nickname}以${star}之名参与了「${gyprojects}」，一起传播正能量。`
  const { thumbs } = donation
  return { star, gyprojects, goods, nickname, gyorgs, addtime, thumbs, sharetext }
}

const MOST_PICTURES = 9
/**
 * Up to 8 digits and at most 2 decimals: "12.5" fits, "-5" and "1.234" don't. "0" fits as well, so
 * the submission also tests the number itself.
 */
const AMOUNT = /^\d{1,8}(\.\d{1,2})?$/

onCorrectedForm({ '/benefit/gysite/docertify': unchangeable })

area({
  /** Only the donor sees proofs that aren't verified. */
  '/benefit/gysite/dolist': ({ body, user }) => {
    const starid = number(body.starid)
    const gyobject = number(body.gyobject)
    const words = text(body.query).trim()
    // Without a chosen type the key must be left out, because donations are compared strictly and
    // a type of 0 would match none of the configured ones. Ownership is checked before `toRow`,
    // since rows no longer have the donor's id. Without a signed-in user only verified donations
    // remain.
    const found = donations(gyobject ? { starid, gyobject } : { starid })
      .filter(({ status, userid }) => status === VERIFIED || userid === user?.id)
      .map(toRow)
      .filter((row) =>
        [row.gyprojects, row.gyorgs, row.nickname].some((name) => name.includes(words)),
      )
    return { list: page(found, body) }
  },

  '/benefit/gysite/dodetail': ({ body }) => {
    // The default is evaluated only if nothing was found. Refunded donations are not found either.
    const [donation = refuse('该捐赠不存在')] = donations({ id: number(body.id) })
    // Unchecked pictures may show names or account numbers.
    if (donation.status === WAITING) refuse('该凭证正在核验，通过后可查看证书')
    if (donation.status !== VERIFIED) refuse('该凭证未通过核验')
    return { datas: toCertificate(donation) }
  },

  '/benefit/gysite/docertify': ({ me, body }) => {
    const isChosen = ({ id }: { id: number }) => id === number(body.gyobject)
    const gyobject = config.gyobject.find(isChosen)?.id ?? refuse('请选择公益类型')
    // Looks the units up for this fan, because a proposed organization is at first open only to
    // the one who proposed it.
    const { organization, project } = unitsOf(me.id, body.gyorg, body.gyproject)
    const star = starOf(body.starid, '请选择相关明星')
    const goods = text(body.goods).trim()
    // The amount matters only if no goods are given. If both are sent, the goods win and the
    // amount is stored as 0.
    if (!goods && !(AMOUNT.test(text(body.amount)) && number(body.amount))) {
      refuse('请填写正确的捐赠金额')
    }
    const desc = text(body.desc).trim()
    if (desc.length < 4) refuse('简介不少于4个字')
    // Surplus pictures are cut off rather than refused, so the next check covers just the first
    // nine.
    const thumbs = Array.isArray(body.thumbs) ? body.thumbs.map(text).slice(0, MOST_PICTURES) : []
    // `every` is true for an empty list, so the length needs its own test.
    if (!thumbs.length || !thumbs.every((path) => db.files.has(path))) refuse('请上传凭证图片')
    // The status must be given, because a donation is otherwise recorded as verified. `orders`
    // stays empty, which is how the desk recognizes a donation made elsewhere.
    recordDonation({
      userid: me.id,
      starid: star.id,
      status: WAITING,
      gyobject,
      goods,
      desc,
      thumbs,
      amount: goods ? 0 : number(body.amount),
      gyproject: project.id,
      gyprojects: project.name,
      ads: project.ads,
      gyorgs: organization.name,
    })
  },
})

const STATES = { [WAITING]: '待核验', [VERIFIED]: '已核验', [REFUSED]: '未通过' }

/**
 * Returns the desk's action for one verdict.
 */
const judge =
  (status: typeof VERIFIED | typeof REFUSED) =>
  ({ id }: Record<string, string>) => {
    // Asks for waiting proofs only, so a second verdict finds nothing: the first one stands and
    // the fan gets no second notice.
    const [donation] = donations({ id: Number(id), status: WAITING })
    if (!donation) return
    // Changes the stored donation itself, as `donations` filters the records without copying them.
    // The rankings are derived on request and include it from then on.
    donation.status = status
    const isVerified = status === VERIFIED
    if (isVerified) publish(donation.gyproject)
    const link = isVerified ? `/pages/benefit/detail_star?id=${id}` : ''
    const verdict = isVerified ? '已通过核验' : '未通过核验'
    sendNotice(donation.userid, `您的公益凭证${verdict}`, donation.gyprojects, link)
  }

addDesk('proofs', {
  title: '公益凭证',
  // Judged proofs stay in the list for reference but offer no more actions.
  rows: () =>
    donations()
      .filter(({ orders }) => !orders.length)
      .map((donation) => ({
        id: donation.id,
        text: [
          STATES[donation.status as keyof typeof STATES],
          publicProfile(donation.userid).nick,
          starOf(donation.starid).star,
          donation.gyorgs,
          donation.gyprojects,
          toRow(donation).goods,
          donation.desc,
        ].join(' · '),
        actions: donation.status === WAITING ? ['通过', '拒绝'] : [],
      })),
  actions: { 通过: judge(VERIFIED), 拒绝: judge(REFUSED) },
})
