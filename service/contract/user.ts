/*
 * Lists the request and response fields for the user's account: profile, linked sign-ins, wallet,
 * messages and addresses. `basicv2` combines the profile, wallet, settings and identity record in
 * one response, and calls such as `/user/wallet` return a single part of it.
 */
import type { Calls } from '.'
import { IDENTITY } from './identity'

/**
 * Shared by the address list and the response of `submit`, so a saved address fits into the list
 * as it is. The request of `submit` repeats the same fields by hand and must be changed along with
 * this line.
 */
const ADDRESS = 'id name tel citykey city address isdefault'

export const user = {
  '/user/snsunlink': ['platform', ''],
  '/user/index/nsnlink': ['', 'list[platform attachs]'],
  '/user/basicv2': [
    'vernew',
    `
      user{
        id nickname avatar motto gender birthday phone mobile email isafe alipay aliname idcard
        wallet{last_coin total_coin last_amount attchs}
      }
      config{webims sitemsgs hcenters weibo hzemail} stars idcard{${IDENTITY}} station
    `,
  ],
  '/user/wallet': ['', 'wallet{last_coin total_coin last_amount attchs}'],
  '/user/editinfo': ['id nickname avatar motto gender birthday phone? mobile email', 'user'],
  '/user/safe/alipay': ['alipay aliname scode smsid', ''],
  '/user/coins/detailv2': ['offset limit', 'datas[gcoin scoin remark stime]'],
  '/user/sitemsg': ['start', 'list[title msg link addtime isread]'],
  '/user/address/lists': ['offset limit', `list[${ADDRESS}]`],
  '/user/address/setDefault': ['id', ''],
  '/user/address/submit': ['id name tel citykey city address isdefault', `data{${ADDRESS}}`],
  '/user/address/delete': ['id', ''],
  '/skill/wallet/logger': ['offset limit', 'list[symd datas[remark amount stime]]'],
  '/skill/wallet/dolist': ['offset limit', 'list[addtime amount servicefee status remark]'],
  '/skill/wallet/deposit': ['amount remark vcardid', ''],
} satisfies Calls
