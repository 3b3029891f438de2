/*
 * Registers the requests for signing in, registering and securing an account. The handlers look up
 * a user in `db.users`, by phone number, email or linked outside account, and then ask for proof:
 * a password, an SMS code, security answers or an outside grant. A refusal ends the handler, so
 * the checks come first and the user record changes last. An SMS code is used up when it is
 * accepted, which is why `takeCode` follows the other checks. Successful sign-ins end in
 * `openSession`, whose token goes back to the app.
 */
import { codeRule, passwordRule, phoneRule } from '@/areas/account/accountRules'
import { MAIL_SUFFIX } from '@/areas/account/mailbox'
import { VCheck, VError, type Rule } from '@/libs/validator'
import { area, refuse, text, type Body } from '../../core/area'
import {
  requireDeletable,
  db,
  deleteAccount,
  endSessions,
  hashSecret,
  isSecret,
  newUser,
  openSession,
  type OutsideAccount,
  type UserRecord,
} from '../../core/db'
import { isNameTaken, nameObstacle } from '../anonymous/personas'
import { isBound } from '../station/members'
import { attempt, forgetAttempts } from './attempts'
import { phoneNumber, takeCode } from './codes'
import { provenAccount, takeGrant } from './outside'
import { nameFrom } from './sameName'

/** Sign-in, registration and account security. */

/** Returns the user with this phone number or email address. */
function findAccount(name: unknown): UserRecord | undefined {
  // An empty name gives an empty `phone`, and the guard below then matches nobody. Otherwise it
  // would find a user whose phone or email is empty. An email address passes through `phoneNumber`
  // unchanged, so the guard lets it through.
  const phone = phoneNumber(name)
  const email = text(name).toLowerCase()
  return db.users.find((user) => phone && (user.phone === phone || user.email === email))
}

/** Refuses input that the app's own forms wouldn't send. */
function requireValid(body: Body, ...rules: Rule[]) {
  if (!VCheck(body, rules)) refuse(VError())
}

const newPassword = (body: Body) => passwordRule('loginpw', text(body.loginpw))

function changePassword(user: UserRecord, password: unknown, token: string) {
  user.password = hashSecret(text(password))
  // This key must stay the same as in `requirePassword`, which counts attempts per user id.
  forgetAttempts(`password ${user.id}`)
  endSessions(user, token)
}

function requirePassword({ id, password }: UserRecord, given: unknown, wrong: string) {
  attempt(`password ${id}`, isSecret(text(given), password), wrong)
}

/**
 * Checks the password of the account. An account without a password gets the submitted one. Returns the hash to store.
 */
function requireOrSetPassword(user: UserRecord, body: Body): string {
  // Nothing is stored here. The caller saves the returned hash together with the new phone or
  // email, so a later refusal leaves the account without a half-made change.
  if (!user.password) requireValid(body, newPassword(body))
  else requirePassword(user, body.loginpw, '登录密码错误')
  return user.password || hashSecret(text(body.loginpw))
}

/**
 * Both parts must match, because an `openid` only identifies a user within its platform.
 */
const findLinked = ({ platform, openid }: OutsideAccount) =>
  db.users.find(({ links }) =>
    links.some((link) => link.platform === platform && link.openid === openid),
  )

/** Returns the user with an outside account. The first sign-in creates the user. */
function signInFromOutside(account: OutsideAccount): UserRecord {
  const known = findLinked(account)
  if (known) return known
  const user = newUser({
    nickname: nameFrom(account.nickname),
    avatar: account.avatar,
    links: [account],
  })
  // The check runs before the user joins `db.users`. Afterwards the user's own nickname would
  // count as taken. The fallback name needs the id, so it can't be chosen before `newUser`.
  if (nameObstacle(user.nickname)) user.nickname = `用户${user.id}`
  db.users.push(user)
  return user
}

area({
  '/signin/phone': ({ body }) => {
    // An unknown account and a wrong password give the same message, so the reply doesn't tell
    // which of them was wrong.
    const user = findAccount(body.account) ?? refuse('账号或密码错误')
    requirePassword(user, body.loginpw, '账号或密码错误')
    return { token: openSession(user) }
  },

  '/signin/remote': ({ body, user: me, token }) => {
    const account = provenAccount(text(body.token))
    if (!account || account.platform !== body.platform || account.openid !== body.openid) {
      refuse('第三方授权已失效,请重新登录')
    }
    if (!me) {
      const user = signInFromOutside(account)
      return { userid: user.id, token: openSession(user) }
    }
    // Three cases for a signed-in user: if the outside account belongs to somebody else, only that
    // user's id is returned, without a token. If it belongs to nobody, it is linked to this user.
    // If it is already theirs, nothing changes.
    const owner = findLinked(account)
    if (owner && owner !== me) return { userid: owner.id }
    if (!owner) me.links.push(account)
    return { userid: me.id, token }
  },

  '/signin/wxmic': ({ body }) => {
    // The code is removed on first use, so repeating the request is refused.
    const account = takeGrant(text(body.code)) ?? refuse('登录凭证已失效,请重试')
    return { token: openSession(signInFromOutside(account)) }
  },

  '/user/register': ({ body }) => {
    const nickname = nameFrom(body.nickname)
    requireValid(body, phoneRule('mobile'), newPassword(body), codeRule('scode'))
    if (!nickname || nickname.length > 63) refuse('会员昵称应在1-63个字符之间')
    // The number first: after a lost response, both belong to the user, who can sign in with the number.
    if (findAccount(body.mobile)) refuse('手机号已注册,请更换')
    const obstacle = nameObstacle(nickname)
    if (obstacle) refuse(obstacle)
    // Last of the checks, so that a taken nickname doesn't cost the user the code. There is no
    // user yet, so the code is compared with the submitted number.
    takeCode(body, 'register', text(body.mobile))
    const phone = phoneNumber(body.mobile)
    const user = newUser({ nickname, phone, password: hashSecret(text(body.loginpw)) })
    db.users.push(user)
    return { token: openSession(user) }
  },

  '/user/exists/account': ({ body }) => ({ exists: !!findAccount(body.data) }),

  '/user/exists/nickname': ({ body }) => ({ exists: isNameTaken(nameFrom(body.data)) }),

  '/user/safe/resetpwd': ({ body, token }) => {
    requireValid(body, phoneRule('mobile'), newPassword(body), codeRule('scode'))
    const user = findAccount(body.mobile) ?? refuse('输入的手机号未注册账号哟')
    takeCode(body, 'verify', user)
    changePassword(user, body.loginpw, token)
  },

  '/user/answer/resetpwd': ({ body, token }) => {
    requireValid(body, newPassword(body))
    const user = findAccount(body.account)
    const given = (body.answer ?? {}) as Record<string, unknown>
    const kept = Object.entries(user?.answers ?? {})
    // `every` is true for an empty list, so a user without answers would pass. The next line
    // refuses that case, and unknown accounts, with the same message as a wrong answer.
    const right = kept.every(([question, answer]) => isSecret(text(given[question]), answer))
    if (!user || !kept.length) refuse('账号或密保答案错误')
    attempt(`answers ${user.id}`, right, '账号或密保答案错误')
    changePassword(user, body.loginpw, token)
  },

  '/user/answer/setanswer': ({ body, me }) => {
    const answers = Object.entries((body.answer ?? {}) as Record<string, unknown>)
    if (Object.keys(me.answers).length) refuse('您的密保已设置')
    // The questions are object keys, so three entries are three different questions.
    if (answers.length !== 3 || answers.some(([, answer]) => text(answer).length < 2)) {
      refuse('请回答三个密保问题')
    }
    me.answers = Object.fromEntries(
      answers.map(([question, answer]) => [question, hashSecret(text(answer))]),
    )
  },

  '/user/safe/updatepwd': ({ body, me, token }) => {
    requireValid(body, newPassword(body), codeRule('scode'))
    requirePassword(me, body.ologinpw, '旧密码错误')
    takeCode(body, 'verify', me)
    changePassword(me, body.loginpw, token)
  },

  '/user/safe/setphone': ({ body, me }) => {
    requireValid(body, phoneRule('mobile'), codeRule('scode'))
    const owner = findAccount(body.mobile)
    if (owner && owner !== me) refuse('该手机号码已其他账号绑定了哟.')
    const password = requireOrSetPassword(me, body)
    // Checked against the new number, since `me.phone` still holds the old one.
    takeCode(body, 'verify', text(body.mobile))
    Object.assign(me, { password, phone: phoneNumber(body.mobile) })
  },

  '/user/safe/setemail': ({ body, me }) => {
    // `findAccount` compares in lower case, so the address has to be stored that way to be found.
    const email = text(body.email).toLowerCase()
    requireValid(
      { email },
      { name: 'email', checks: [{ checkType: 'email', error: '邮箱格式错误' }] },
    )
    // An address with another provider could belong to somebody else, and it isn't verified.
    if (!email.endsWith(MAIL_SUFFIX)) refuse(`登录邮箱应以${MAIL_SUFFIX}结尾`)
    const owner = findAccount(email)
    if (owner && owner !== me) refuse('该邮箱已其他账号绑定了哟.')
    Object.assign(me, { password: requireOrSetPassword(me, body), email })
  },

  '/user/index/unregister': ({ body, me }) => {
    if (isBound(me.id)) refuse('您是粉丝站成员，需要先解绑粉丝站才能注销账号哦')
    requireDeletable(me)
    // `takeCode` refuses a user without a phone number, so such an account is deleted without a
    // code.
    if (me.phone) takeCode(body, 'verify', me)
    deleteAccount(me)
  },
})
