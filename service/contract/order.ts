/*
 * Lists the request and response fields for reading, changing and paying orders. `etfpay`,
 * `conpay` and `/payment/build` start a payment and answer with `charge` and `ordersn`; the latter
 * is also the key that `/user/order/user` takes.
 */
import type { Calls } from '.'

/**
 * Holds bare field names, so that a call can wrap them as a list or a record, or append a field as
 * `myorder` does with `user`. `/thirdpay` in `station.ts` uses it too, so a change here alters
 * four responses.
 */
export const ORDER = `
  id ordersn optype status title amount discount channel stime addtime paytime userid refid starid
  yyaid issegs remark remarks attchs isoptype isaward ischeck shipstatus shipfee eventid isrefunds
  premoney isprepaid prepaidAmount issecurity virtualTxts prepaidorderid
  logistics[express trackno link datas] wish
  items[id itemid spuid name ads nums amount remark reserve desc bprice yyaid attchs]
`

export const order = {
  '/user/order': ['query status optype issegs start limit', `list[${ORDER}]`],
  '/user/order/user': ['ordersn', 'user{id nick link[pf] addtime amount title}'],
  '/user/order/remark': ['id remark remarks', ''],
  '/user/order/refunds': ['id remark status', ''],
  '/user/order/etfpay': ['eftimg serialno id paytype? channel? vcardid?', 'charge ordersn'],
  '/paycenter/conpay': ['orderid paytype channel', 'charge ordersn'],
  '/user/order/detail': ['s', `order{${ORDER}}`],
  '/user/order/myorder': ['id issegs', `order{${ORDER} user}`],
  '/user/order/setattchs': ['id issegs itemid kefu medias remarks', ''],
  '/user/order/editaddress': ['id address', ''],
  '/user/order/delete': ['s', ''],
  '/recomend': ['optype starid', 'list[ads link title]'],
  '/payment/config': ['', 'goods[money coin ratio]'],
  '/payment/build': ['paytype channel remark goodsid nsize', 'charge ordersn'],
} satisfies Calls
