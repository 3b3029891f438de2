/*
 * Lists the request and response fields for finding advertising space, checking its calendar and
 * prices, and ordering it.
 */
import type { Calls } from '.'

/**
 * Shared by the category list, the search and `/resource/batchs`. `/resource/detail` names its own
 * fields, with `price` and `hzprice` in place of `sprice`, so a change here does not reach it.
 */
export const RESOURCE = 'id ads typens title sprice adress'

/**
 * `/resource/reserve` nests its days: a row of `data` is a titled group, and its `list` holds the
 * days.
 */
export const resource = {
  '/resource/categoryv2': ['', `list[type title list[${RESOURCE}]]`],
  '/resource': [
    'query? region? citys? type minprice? maxprice? isgysite? filterid? offset limit',
    `list[${RESOURCE}]`,
  ],
  '/resource/getitemsbyids': ['ids', 'maper'],
  '/resource/classic': ['isgy kstr start', 'list[weibo ads avatar user addtime msg]'],
  '/resource/detail': [
    'resourceid',
    `
      resource{
        id title ads pics adress typens type desc optype price hzprice unit minsize iscdate
        sharetext
      }
      isstations
    `,
  ],
  '/resource/config': ['', 'config{resion{pitems citems} type[id name] price{maxprice}}'],
  '/resource/reserve': ['resourceid month', 'data[title week list[symd istoday]]'],
  '/resource/batchs': ['sn', `list[tags amount resource[${RESOURCE}]] wxcli{img realname wx}`],
  '/resource/order/prices': ['resourceids', 'prices'],
  '/resource/order/build': [
    'paytype channel items vcardid eftimg? serialno? amount? yyaid?',
    'charge ordersn',
  ],
} satisfies Calls
