/*
 * Lists the request and response fields for registering, signing in, recovering access and
 * changing contact details. `/captcha/image` returns the `ssid` that `/user/safe/sendcode` sends
 * with `vcode`, and `sendcode` in turn returns the `smsid` that calls such as
 * `/user/safe/setphone` send with `scode`. Registration and the sign-in calls end in a `token`.
 */
import type { Calls } from '.'

/**
 * `satisfies` rejects a path that is not in `Path`, but it can't check the field names inside the
 * strings.
 */
export const account = {
  '/user/index/unregister': ['smsid scode', ''],
  '/user/safe/resetpwd': ['mobile loginpw smsid scode email', ''],
  '/user/safe/updatepwd': ['mobile ologinpw loginpw smsid scode', ''],
  '/user/safe/setphone': ['mobile scode smsid loginpw', ''],
  '/user/safe/setemail': ['email loginpw', ''],
  '/user/answer/setanswer': ['answer', ''],
  '/user/answer/resetpwd': ['account loginpw answer', ''],
  '/user/register': ['nickname mobile loginpw scode smsid ssid vcode device', 'token'],
  '/user/safe/sendcode': ['vcode ssid mobile sendtpl', 'smsid'],
  '/user/safe/checkcode': ['smsid scode', ''],
  '/user/exists/account': ['data', 'exists'],
  '/user/exists/nickname': ['data', 'exists'],
  '/captcha/image': ['ssid', 'captcha ssid'],
  '/captcha/check': ['vcode ssid', ''],
  '/signin/phone': ['account pushid loginpw device', 'token'],
  '/signin/wxmic': ['code formid iv encrypted user', 'token'],
  '/signin/remote': ['platform openid pushid token device unionid expire', 'token userid'],
} satisfies Calls
