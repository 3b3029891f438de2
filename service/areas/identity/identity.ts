import { dateStr, idnoAge } from '@/libs/core/dates'
import { maskText } from '@/libs/mask'
import type { CardFields, FaceFields } from '@/platform/identity'
import type { SentIdCard, Verification } from '@/state/userRecord'
import { refuse, text, type Body } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { art, db, FIRST_USER, idOf, onAccountDeletion, records } from '../../core/db'

/**
 * Real-name records of the users, and the provider that reads ID cards and faces. Only the provider's own readings
 * count, not what the phone reports.
 */

export const IN_REVIEW = 0
export const PASSED = 1
export const REFUSED = 2

/**
 * Face similarity in percent. Below `ALIKE` the verification is refused, from `SAME` on it passes without a review by
 * staff.
 */
const ALIKE = 50
const SAME = 80
const FULL_AGE = 18

export interface RealName extends SentIdCard {
  front: string
  verso: string
}

export interface Credit {
  /** Path of a screen recording that shows the credit score, for staff to review. */
  zmattchs: string
  zmscore: number
  iszmchk: number
}

interface Person {
  name: string
  idno: string
}

/** An open verification with the provider's readings so far. */
interface Check {
  /** Authorises the phone to use the provider. */
  key: string
  userid: number
  person?: Person
  back?: boolean
  similarity?: number
}

/** Appends the check digit to an ID number. */
function idNumber(digits: string): string {
  const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
  const sum = weights.reduce((total, weight, index) => total + weight * Number(digits[index]), 0)
  return digits + '10X98765432'[sum % 11]
}

/**
 * Names and birthdays of the sample users, reused for new ones. Region 990101 doesn't exist, so these ID numbers belong
 * to nobody.
 */
const PEOPLE = ['陈小满', '李可', '林晚', '周知夏', '许星野', '沈一诺', '江晴', '苏禾']
const BORN = ['19990307', '20010918', '19950622', '20000214', '19981105']

function personOf(userid: number): Person {
  const index = userid - FIRST_USER
  const digits = `990101${BORN[index % BORN.length]}${String(100 + (index % 900))}`
  return { name: PEOPLE[index % PEOPLE.length]!, idno: idNumber(digits) }
}

const emptyRecord = (userid: number): RealName => ({
  userid,
  realname: '',
  idnostr: '',
  mobile: '',
  email: '',
  alipay: '',
  aliname: '',
  bankname: '',
  bankno: '',
  status: IN_REVIEW,
  isverify: 0,
  myself: '',
  front: '',
  verso: '',
  stime: 0,
  remark: '',
})

function passed(userid: number, days: number, more: Partial<RealName>): RealName {
  const { name, idno } = personOf(userid)
  const checked = {
    status: PASSED,
    isverify: 1,
    stime: daysBack(days, userid),
    myself: art('woman'),
  }
  return { ...emptyRecord(userid), realname: name, idnostr: idno, ...checked, ...more }
}

export const identity = records(() => ({
  names: [
    passed(idOf('小满'), 46, { mobile: '13800000001' }),
    passed(idOf('林夏应援站'), 120, {
      mobile: '13800000003',
      alipay: 'linxia@zelvo.example',
      aliname: '林晚',
    }),
    passed(idOf('林夏的小行星'), 75, {
      mobile: '13800000004',
      alipay: 'planet@zelvo.example',
      aliname: '周知夏',
    }),
    passed(idOf('阿柚'), 60, { mobile: '13800000005' }),
    passed(idOf('北北'), 51, { mobile: '13800000006' }),
  ],
  credits: new Map<number, Credit>(),
  /** Open verifications by user. */
  checks: new Map<number, Check>(),
  /** Data that the operator puts before the camera in place of the user's own. */
  camera: {} as Partial<Person> & { similarity?: string },
}))

export const realNameOf = (userid: number) => identity.names.find((card) => card.userid === userid)

/**
 * Returns the real-name record of the user responsible for a station, for one of its members. Only that user gets the
 * full ID number and the pictures. Others get masked data, which shows that the user is verified.
 */
export function realNameFor(viewer: number, userid: number): SentIdCard | null {
  const card = realNameOf(userid)
  if (!card || viewer === userid) return card ?? null
  return {
    userid,
    realname: maskText(card.realname),
    idnostr: maskText(card.idnostr),
    mobile: maskText(card.mobile),
    email: maskText(card.email),
    alipay: maskText(card.alipay),
    aliname: maskText(card.aliname),
    bankname: maskText(card.bankname),
    bankno: maskText(card.bankno),
    status: card.status,
    isverify: card.isverify,
    myself: '',
    stime: card.stime,
    remark: card.remark,
  }
}

/** Two accounts with the same ID number belong to the same person. */
export const idNumberOf = (userid: number) => realNameOf(userid)?.idnostr

export const isVerified = (userid: number) => {
  const card = realNameOf(userid)
  return card?.status === PASSED && card.isverify === 1
}

export const creditOf = (userid: number) => identity.credits.get(userid)

onAccountDeletion(({ id }) => {
  const { front, verso, myself } = realNameOf(id) ?? {}
  for (const picture of [front, verso, myself]) db.files.delete(picture ?? '')
  identity.names = identity.names.filter(({ userid }) => userid !== id)
  identity.credits.delete(id)
  identity.checks.delete(id)
})

/** Updates a user's record, or creates it. */
export function keepRealName(userid: number, fields: Partial<RealName>): RealName {
  let card = realNameOf(userid)
  if (!card) identity.names.push((card = emptyRecord(userid)))
  return Object.assign(card, fields)
}

/** Returns a summary of the user's own verification, or `null` if they have never started one. */
export function verificationOf(userid: number): Verification | null {
  const card = realNameOf(userid)
  const credit = identity.credits.get(userid)
  if (!card && !credit) return null
  return {
    realname: maskText(card?.realname),
    idnostr: maskText(card?.idnostr),
    status: card?.status ?? IN_REVIEW,
    isverify: card?.isverify ?? 0,
    zmscore: credit?.zmscore ?? 0,
    iszmchk: credit?.iszmchk ?? 0,
  }
}

/* The provider. */

/** Starts a verification or continues the open one. Returns its key. */
export function openCheck(userid: number): string {
  const check = identity.checks.get(userid) ?? { key: crypto.randomUUID(), userid }
  identity.checks.set(userid, check)
  return check.key
}

/** Whether these are the name and ID number that the provider has read from the card. */
export function hasRead(userid: number, { name, idno }: Body): boolean {
  const person = identity.checks.get(userid)?.person
  return !!person && person.name === text(name) && person.idno === text(idno)
}

type Reading = Partial<CardFields & FaceFields>

/** Readings of the simulated camera, by what it is pointed at. */
const readings: Record<string, (check: Check) => Reading> = {
  front(check) {
    const { name, idno } = { ...personOf(check.userid), ...identity.camera }
    Object.assign(check, { person: { name, idno }, back: false, similarity: undefined })
    return {
      cardNum: idno,
      name,
      sex: Number(idno[16]) % 2 ? '男' : '女',
      nation: '汉',
      birth: [idno.slice(6, 10), idno.slice(10, 12), idno.slice(12, 14)].map(Number).join('/'),
      address: '示例省样本市光明路 18 号',
      frontClarity: '92',
    }
  },
  back(check) {
    check.back = true
    return { validDate: '20190307-20390307', authority: '样本市公安局' }
  },
  face(check) {
    const similarity = identity.camera.similarity ?? '93.5'
    check.similarity = Number(similarity)
    return { similarity, liveRate: '98' }
  },
}

/** Returns a reading for a phone with a valid key. */
export function readFor(key: string, part: string): Reading | undefined {
  const check = [...identity.checks.values()].find((open) => open.key === key)
  return check && Object.hasOwn(readings, part) ? readings[part]!(check) : undefined
}

/* The decision. */

const stored = (path: unknown) =>
  db.files.has(text(path)) ? text(path) : refuse('证件照片上传失败,请重试.')

/** Ends a verification. It passes at once or is left to staff for review. */
export function decide(userid: number, mobile: string, body: Body): RealName {
  const { person, back, similarity } = identity.checks.get(userid) ?? {}
  if (!person || !back || similarity === undefined) refuse('请先完成身份证识别和人脸核身.')
  if (idnoAge(person.idno, dateStr(seconds(), 'Ymd')) < FULL_AGE) {
    refuse('证件识别您未满18周岁,无法通过实名认证.')
  }
  if (!(similarity >= ALIKE)) refuse('人脸核身检测匹配度低于50%,请重试.')

  const pictures = {
    front: stored(body.front),
    verso: stored(body.verso),
    myself: stored(body.myself),
  }
  identity.checks.delete(userid)
  return keepRealName(userid, {
    ...pictures,
    realname: person.name,
    idnostr: person.idno,
    mobile,
    status: similarity < SAME ? IN_REVIEW : PASSED,
    isverify: 1,
    stime: seconds(),
    remark: '',
  })
}
