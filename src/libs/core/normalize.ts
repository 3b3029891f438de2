/** Names of fields that are lists. For them, `null` means an empty list. */
const LISTS =
  /^(list|attrs|btorgs|category|childrens|daily|evtSites|items|nstars|ostypes|pics|pitems|skus|stars|tags|thumbs|users)$/

/**
 * Names of flags, and endings of the other numbers. The id of a captcha, the size of a requested file and the HTML of a
 * price (`sprice`) are texts.
 */
const NUMBERS =
  /^is[a-z]+$|((?<!ss)id|amount|coin|fee|level|limit|max|money|nums|(?<!^s)price|ratio|score|\wsize|stat|status|time|type|weight)s?$/i

/** Names of numbers without such an ending. The name of a list also applies to its values. */
const OTHER_NUMBERS = new Set(
  `
    activitys attrs bids bills comments common_award constellation deposit disabled discount
    donation download each edits exp expire focusus free gender grade gyfeedback gyobject gyorg
    gyproject hcenters idcheck income incre ioscheck isaddressv2 joins juages juser likes lstday
    lxsigns maxbuy mcards min minbuys month myfocus original ostday paied payout percent periods
    pf postage privacy quality quantity rank reads remtepostage role sales sells sex signeds
    signtip sitemsgs skus start step store subscribs total tree ttlFoods unreads vals webims week
    x xsale xstore y
  `.match(/\w+/g),
)
const isNumber = (name: string) => NUMBERS.test(name) || OTHER_NUMBERS.has(name)

/** Long ids and ids with a leading zero stay texts, because a number would change them. */
const DIGITS = /^-?(0|[1-9]\d{0,14})(\.\d+)?$/

/** Names of times. They are whole numbers: `12.20` is a short date and stays a text. */
const TIMES = /(time|start|expire)s?$/i

const isNumberText = (text: string, name: string) =>
  DIGITS.test(text) && isNumber(name) && !(text.includes('.') && TIMES.test(name))

/** Names of records that may not exist. Some services then send an empty one: `[]`, `{}` or `{ id: 0, name: '' }`. */
const OPTIONAL =
  /^(adssize|bank|buyer|express|idcard|kefu|location|lsize|medias|mine|odatas|opuser|refunds|ruser|shop|sitem|station|target|touser|user|wish|writer)$/

const isEmpty = (record: object) => Object.values(record).every((value) => !value || value === '0')

const isMissing = (field: unknown, key: string) =>
  field === null || (typeof field === 'object' && OPTIONAL.test(key) && isEmpty(field))

/** Names of the fields for the people of a row: its author, and others who took part. */
const PEOPLE = ['user', 'ruser', 'opuser']

/** Names people whose account was deleted. Some services send nothing about them. */
function nameDeleted(row: Record<string, unknown>) {
  for (const key of PEOPLE) if (isMissing(row[key], key)) row[key] = { nick: '已注销用户' }
}

/**
 * Returns what stands for a missing value. With `undefined`, the defaults of parameters and props apply. A missing number
 * stays `null`, because that counts as 0 in a sum.
 */
const valueForMissing = (key: string, name: string) =>
  LISTS.test(key) ? [] : isNumber(name) ? null : undefined

/**
 * Converts a response into the form that the app expects, so that screens need to handle only one. Some services send
 * numbers as text, flags as `true`, `null` for an empty list, or an empty record for one that doesn't exist.
 */
export function normalize(value: unknown, listName = '') {
  if (!value || typeof value !== 'object') return
  if (Array.isArray(value) && value.every((row) => typeof row === 'object')) {
    if (value.includes(null)) {
      // The app finds lists in a list, and the cities of a region, by their position.
      const isByPosition = value.some(Array.isArray) || listName === 'citems'
      const rows = isByPosition ? value.map((row: unknown) => row ?? []) : value.filter(Boolean)
      value.splice(0, value.length, ...rows)
    }
    value.forEach(nameDeleted)
  }
  const record = value as Record<string, unknown>
  for (const key in record) {
    const field = record[key]
    const name = /^\d/.test(key) ? listName : key
    if (isMissing(field, key)) record[key] = valueForMissing(key, name)
    else if (typeof field === 'boolean') record[key] = Number(field)
    else if (typeof field !== 'string') normalize(field, name)
    else if (isNumberText(field, name)) record[key] = Number(field)
  }
}

/** Converts a whole response. Only its own `code` is a number: that of a courier, for example, is a text. */
export function normalizeReply(reply: { code?: unknown } | null) {
  normalize(reply)
  if (reply?.code !== undefined) reply.code = Number(reply.code)
}
