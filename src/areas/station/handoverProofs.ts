/** Proofs that a user needs to take over a station, in the order of the form. */
export const PROOFS = [
  { name: 'weibo', missing: '请上传微博认证图片' },
  { name: 'phone', missing: '请上传手机短信认证图片' },
  { name: 'writer', missing: '请上传亲笔文案认证图片' },
  { name: 'idcardF', missing: '请上传身份证正面图片' },
  { name: 'idcardB', missing: '请上传身份证反面图片' },
  { name: 'idcardS', missing: '请上传身份证手持照图片' },
] as const

export type Proof = (typeof PROOFS)[number]['name']
