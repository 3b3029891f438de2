/*
 * Lists the fields for proving who a user is, by identity card, payment account or face check.
 */
import type { Calls } from '.'

/**
 * Holds bare fields without braces, so whoever uses it chooses the wrapper, as `data{...}` does
 * below.
 */
export const IDENTITY = `
  userid realname idnostr mobile email alipay aliname bankname bankno status isverify myself stime
  remark
`

/**
 * `/tcface/result` sends `name` and `idno` again, although `startcheck` has already sent them.
 */
export const identity = {
  '/user/certify/idcard': ['', `data{${IDENTITY}}`],
  '/user/certify/payment': ['aliname alipay bankname bankno scode smsid', ''],
  '/user/certify/zmattchs': ['zmattchs', ''],
  '/tcface/startocr': ['sid', 'datas'],
  '/tcface/startcheck': ['name idno', 'datas'],
  '/tcface/result': ['name idno front verso myself similarity ocrText device', 'status'],
} satisfies Calls
