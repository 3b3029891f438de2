/*
 * Takes applications for certification as an author, has staff decide them at a desk, and answers
 * whether a user is certified. An application joins the list in review; a desk action later
 * changes that same record and notifies the user. Each user has at most one record, so the user id
 * also identifies the desk row.
 */
import type { Writer } from '@/areas/star/starIdxSrv'
import { area, number, refuse, text } from '../../core/area'
import { art, db, idOf, onAccountDeletion, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sendNotice } from '../user/notices'
import { starOf } from './stars'

/** Authors of original works. They are certified by their page on another platform. */

/** Names by platform number. 0 is none. */
export const PLATFORMS = ['', '微博', '抖音', '贴吧', 'QQ部落']
/**
 * The values double as indexes into `STATES`, so both must keep the same order.
 */
const [IN_REVIEW, CERTIFIED, REFUSED] = [0, 1, 2] as const
const STATES = ['审核中', '已认证', '已拒绝']

type WriterRecord = Writer & { userid: number }

const writers = records(() => ({
  list: [
    {
      userid: idOf('林夏的小行星'),
      nick: '小行星手绘',
      star: '林夏',
      starid: 1,
      pf: 1,
      link: 'https://weibo.example/u/5500010086',
      thumb: art('ringed-planet', '750x1000'),
      status: CERTIFIED,
      memo: '',
    },
  ] as WriterRecord[],
}))

export const writerOf = (id: number) => writers.list.find(({ userid }) => userid === id)

/** Whether a user may post original works. */
export const isWriter = (userid: number) => writerOf(userid)?.status === CERTIFIED

area({
  '/starv2/index/writer': ({ me, body }) => {
    const before = writerOf(me.id)
    // Only certified users are stopped here. Users who are in review or were refused may apply
    // again.
    if (before?.status === CERTIFIED) refuse('您已通过原创作者认证')
    const nick = text(body.nick).trim()
    const link = text(body.link).trim()
    const thumb = text(body.thumb)
    const pf = number(body.typepf)
    const star = starOf(body.starid, '请选择明星')
    if (!nick || nick.length > 64) refuse('作者名称不允许为空')
    // A number beyond the list, such as 7, gives undefined and is refused too.
    if (!PLATFORMS[pf]) refuse('请选择所属平台')
    if (!link.includes('http')) refuse('请输入对应平台完整地址')
    if (!db.files.has(thumb)) refuse('请上传平台截图')
    // Replaces the user's former record instead of adding a second one, because `writerOf` returns
    // just the first match.
    writers.list = [
      ...writers.list.filter((writer) => writer !== before),
      {
        userid: me.id,
        nick,
        link,
        thumb,
        pf,
        starid: star.id,
        star: star.star,
        status: IN_REVIEW,
        memo: '',
      },
    ]
  },
})

onAccountDeletion(({ id }) => {
  writers.list = writers.list.filter(({ userid }) => userid !== id)
})

/**
 * Called once per button, with the outcome fixed; the returned function handles the click. If the
 * record is gone by then, for example after an account deletion, nothing happens.
 */
const decide = (status: number, title: string, msg: string) => (fields: Record<string, string>) => {
  const writer = writerOf(Number(fields.id))
  if (!writer) return
  Object.assign(writer, { status, memo: status === REFUSED ? msg : '' })
  sendNotice(writer.userid, title, msg, '/pages/star/writer_explain')
}

addDesk('writers', {
  title: '原创作者',
  rows: () =>
    writers.list.map(({ userid, nick, star, pf, link, status }) => ({
      id: userid,
      text: `${nick} · ${star} · ${PLATFORMS[pf]} · ${link} · ${STATES[status]}`,
      actions: status === IN_REVIEW ? ['通过', '拒绝'] : [],
    })),
  actions: {
    通过: decide(CERTIFIED, '原创作者认证通过', '您的作品现在可以标为原创了'),
    拒绝: decide(REFUSED, '原创作者认证未通过', '平台截图与作者名称不符，请修改后重新提交'),
  },
})
