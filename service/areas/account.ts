import { area, refuse, text } from '../area'
import { db, isSecret, openSession } from '../db'

export const account = area({
  '/signin/phone': ({ body }) => {
    const user = db.users.find(({ phone }) => phone === text(body.account))
    if (!user || !isSecret(text(body.loginpw), user.password)) refuse('账号或密码错误')
    return { token: openSession(user) }
  },
})
