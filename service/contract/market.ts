/*
 * Lists the request and response fields of the calls for trading goods between users. A seller
 * publishes through `/market/apply`, which answers with the `idstr` that `/market/detail` accepts.
 * A buyer pays through a build call, which answers with `charge` and `ordersn`. The rows of
 * `/market/mine` then carry the shipping, refund and address fields that the status, logistics and
 * refund calls deal with. The `/market/custom` calls form a path of their own, from a list to the
 * `skus` of one `spuid` and on to payment.
 */
import type { Calls } from '.'

/**
 * Under `/market/mine`, `refundsDirect` and `cancelRefunds` take an `orderid`, while `refund`,
 * `drawback` and `logistics` take a `goodsid`, so a caller must keep the two ids apart. A row of
 * `/market/iask/dolist` holds `items` with the same fields as the row itself, but without further
 * `items`, so a thread is two levels deep.
 */
export const market = {
  '/market': [
    'categoryid query minprice? maxprice? isSearch? offset limit',
    `
      list[
        id idstr title ads amount optype paystats joinstats status isexpire isgysite jusers[avatar]
      ]
      config{category gysiteid gysitename marketexp}
    `,
  ],
  '/market/detail': [
    'id? idstr',
    `
      datas{
        id idstr userid title desc ads thumbs video optype amount oprice postfee nsize status
        ischeck isexpire isgysite lsttime joinstats paystats iviewtime anoyous sharelink sharetext
        categoryid location buyer{nick avatar}
      }
    `,
  ],
  '/market/auction/stats': ['goodsid', 'datas[userid avatar amount]'],
  '/market/auction/minprice': ['goodsid', 'amount paiedAmount'],
  '/market/basic': ['id', 'datas{id idstr userid title ads amount}'],
  '/market/apply': [
    `
      id idstr optype categoryid title desc ads thumbs video amount oprice postfee nsize isgysite
      starid star location
    `,
    'ischeck idstr',
  ],
  '/market/reflush': ['id', ''],
  '/market/mine/build': [
    'paytype ver channel goodsid address remark vcardid nsize? amount?',
    'charge ordersn',
  ],
  '/market/mine': [
    'offset limit',
    `
      list[
        id idstr title ads amount paystats optype ischeck remark status buyerid refundstatus eventid
        shipstatus isgysite isreject joinstats isexpire isreflush express{express expressco trackno}
        address{name tel city address}
      ]
      express
    `,
  ],
  '/market/mine/status': ['goodsid status', ''],
  '/market/mine/sentSatus': ['goodsid status', ''],
  '/market/mine/refundsDirect': ['orderid', ''],
  '/market/mine/logistics': ['goodsid express trackno', ''],
  '/market/mine/refund': ['goodsid title data thumbs', ''],
  '/market/mine/drawback': ['goodsid', ''],
  '/market/index/cpgoods': ['id', ''],
  '/market/mine/cancelRefunds': ['orderid', ''],
  '/activity/gymarket': [
    'starid projectid offset limit',
    'list[idstr isgysite ads title optype amount paystats jusers joinstats status isexpire]',
  ],
  '/activity/gymarket/nsize': ['starid projectid', 'nsize stars'],
  '/activity/gymarket/stats': ['starid projectid offset limit', 'list[user{nick} ttlAmount]'],
  '/market/iask': ['source goodsid lineid pid userid msg items?', 'id'],
  '/market/iask/dolist': [
    'goodsid offset limit',
    `
      list[
        id ruserid userid msg stime ruser{userid avatar nick} user{nick}
        items[id ruserid userid msg stime ruser{userid avatar nick} user{nick}]
      ]
      istats
    `,
  ],
  '/market/custom/dospu': ['query tagids offset limit', 'list[id ads icon attrs]'],
  '/market/custom/dosku': [
    'spuid',
    `
      spu{name unit ads sharetext} attrs[id name skus items[id name skus]]
      skus[id title ads desc price minbuys attrs]
    `,
  ],
  '/market/custom/build': [
    'paytype channel items address remark vcardid eftimg? serialno?',
    'charge ordersn',
  ],
} satisfies Calls
