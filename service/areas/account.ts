import type { JoinedStar } from '@/state/userSrv'
import { area, refuse, text } from '../area'
import { art, db, isSecret, openSession } from '../db'

const star = (starid: number, name: string, emoji: string): JoinedStar => ({
  id: 900 + starid,
  starid,
  star: name,
  avatar: art(emoji),
  status: 1,
  signeds: 12,
  lxsigns: 3,
  signsmd: '',
  signtip: 0,
})

export const account = area({
  '/signin/phone': ({ body }) => {
    const user = db.users.find(({ phone }) => phone === text(body.account))
    if (!user || !isSecret(text(body.loginpw), user.password)) refuse('账号或密码错误')
    return { token: openSession(user) }
  },

  '/user/basicv2': ({ me }) => ({
    user: {
      id: me.id,
      nickname: me.nickname,
      avatar: me.avatar,
      phone: `${me.phone.slice(0, 3)}****${me.phone.slice(-4)}`,
      mobile: me.phone,
      wallet: { last_coin: 0, total_coin: 0, last_amount: 0 },
    },
    config: { webims: 0, sitemsgs: 0, hcenters: 0 },
    stars: [star(1, '林夏', 'sun-with-face'), star(3, '沈星禾', 'glowing-star')],
  }),
})
