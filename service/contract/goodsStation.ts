/*
 * Lists the fields for goods station orders, from payment through their items to shipping.
 */
import type { Calls } from '.'

/**
 * `orders` returns the `orderid` that `doitems`, `notify`, `remark` and `logistics` send. `build`
 * has `ordersn` in both its request and its response. `Upship` needs its capital, since string
 * comparison is case-sensitive.
 */
export const goodsStation = {
  '/market/kmall/build': [
    'paytype channel remark amount ostype nsize ordersn vcardid',
    'charge ordersn',
  ],
  '/market/kmall/orders': [
    'offset limit',
    'list[orderid ordersn ostype amount discount addtime lstatus ostatus remark waybill items]',
  ],
  '/market/kmall/doitems': [
    'orderid id goods expressco express trackno remark',
    'oitem{id goods remark logistics}',
  ],
  '/market/kmall/upfile': ['Upship', ''],
  '/market/kmall/notify': ['orderid', ''],
  '/market/kmall/remark': ['orderid remark', ''],
  '/market/kmall/logistics': [
    'query orderid offset limit',
    'list[realname phone shipname address shipno]',
  ],
} satisfies Calls
