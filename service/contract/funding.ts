/*
 * Lists the fields for fundraising projects over their whole life. `/idols/apply` creates a
 * project and `/idols/detail` reads it back in the form of `PROJECT`. Supporters pay through the
 * `build` calls or `/idols/join/prepaid`, each returning `charge` and `ordersn`. The `mine`,
 * `deposit` and `refund` calls then serve the organiser's side, with sales, withdrawals and money
 * returned. Group contests, auctions, daily sign-ins and tasks are variants with calls of their
 * own, and `/coopen` handles reservations by day.
 */
import type { Calls } from '.'

/**
 * The body of `datas` in `/idols/detail`, which adds the outer braces itself. `attachs` is a
 * single record, while `remarks`, `councils`, `marks` and `goods` are lists: a project with two
 * goods has two records there, each with its own `price` and `store`. The shape differs from what
 * `/idols/apply` sends: `thumbs`, `isimage` and `isvideo` are flat there but sit inside `attachs`
 * here, and the request says `postfee` where this says `postage`. A new project field may thus
 * need adding in both forms.
 */
const PROJECT = `
  id ostype status title desc ads reserve bmtype pkgroup isrefunds coinprice joinlimit privacy
  cryptcode ishidden isshowsales stime ltime ltimes start expire amount issurpass donation sellstats
  percent joinstat saferatio isaddress postage remtepostage isremark sharelink sharetext sid userid
  nickname avatar memo sitescore safedeposit yybills starid star attachs{thumbs isimage isvideo}
  remarks[name isempty] councils[avatar] marks[link stime text]
  goods[
    id name icon memo price store xstore quantity sells maxbuy green issurpass isprepaid isvirtual
    isonlyone data
  ]
`

/**
 * `/idols/apply` and `/idols/editinfo` repeat the same request text, so a change to one belongs in
 * the other too. The three `build` calls differ in how they name the purchase: `join` sends
 * `security items`, `auction` sends `amount goodsid nums`, and `daysign` sends both sets. `yyaid`
 * and `id` are not interchangeable, as `/idols/mine/delete` and `/idols/deposit/resetdeposit` send
 * the two together. `start` also has two uses: beside `limit` in `/idols/pkstats/dolist` it
 * belongs to paging, but beside `expire` it belongs to a period.
 */
export const funding = {
  '/user/order/paycertify': [
    's',
    'order{id refid userid ordersn addtime paytime amount attchs user{nick avatar} items[name ads]}',
  ],
  '/idols/mine/dolink': ['yyaid', 'link'],
  '/idols/index': [
    'query isSearch? userid? offset limit',
    'list[id title ads isexpire value amount unit avatar nickname start expire]',
  ],
  '/idols/pkstats/dolist': [
    'start limit',
    'list[title ads dstr tstr items[id avatar site amount]]',
  ],
  '/idols/detail': ['id cryptcode edit?', `datas{${PROJECT}}`],
  '/idols/apply': [
    `
      id ostype title ads start expire desc thumbs isaddress postfee remtepostage privacy? cryptcode
      isremark remarks amount issurpass ishidden? isshowsales reserve? goods coinprice? joinlimit?
      isimage? isvideo? pkgroup? pkargs? bmtype? isrefunds?
    `,
    'id',
  ],
  '/idols/editinfo': [
    `
      id ostype title ads start expire desc thumbs isaddress postfee remtepostage privacy? cryptcode
      isremark remarks amount issurpass ishidden? isshowsales reserve? goods coinprice? joinlimit?
      isimage? isvideo? pkgroup? pkargs? bmtype? isrefunds?
    `,
    'id',
  ],
  '/idols/mine/delete': ['yyaid id', ''],
  '/idols/join': ['id offset limit', 'list[userid avatar nick money stime]'],
  '/idols/join/certify': [
    's',
    `
      order{
        id sn stime sharetext user{userid avatar nick} station{avatar nickname} acts{title ads}
        items[name ads]
      }
    `,
  ],
  '/idols/join/rank': [
    'id iscoopen',
    'list[userid avatar nick money] stime juser mine{userid avatar nick money rank yyaid}',
  ],
  '/idols/join/buystats': ['yyaid', 'stats'],
  '/idols/join/build': ['address remarks yyaid paytype channel security items', 'charge ordersn'],
  '/idols/join/prepaid': ['orderid paytype channel', 'charge ordersn'],
  '/idols/weibo': ['refid', 'weibo{link}'],
  '/idols/dtask/join': ['yyaid remark nsize thumbs video', ''],
  '/idols/dtask/rank': ['id', 'list[user{userid avatar nick} ttlcoins]'],
  '/idols/dtask/dolist': [
    'id status ismine offset limit',
    `
      list[
        id yyaid userid nsize coins stime status remark user{nick avatar}
        attchs{remark thumbs video}
      ]
    `,
  ],
  '/idols/dtask/check': ['status taskid yyaid remark', ''],
  '/idols/stats/sitev2': ['sid', 'datas{totalAmount lastAmount payStats{keys vals}}'],
  '/idols/mine/main': [
    'sid status? query? offset limit',
    `
      list[
        id title ads desc ostype status start expire isexpire value donation deposit joinstat
        reserve coins
      ]
    `,
  ],
  '/idols/mine/setprepaied': ['id goods', ''],
  '/idols/mine/doqueue': ['id', 'dqueue{nsize smdstr}'],
  '/idols/deposit/dodeposit': ['remark appver yyaid vcardid dptype feetype amount', ''],
  '/idols/deposit/deposits': [
    'id',
    `
      list[
        id amount status stime dztime shtaddtime shtdztime lngaddtime lngdztime servicefee coinfee
        feename alipay remark issafe bank{bankname bankno}
      ]
    `,
  ],
  '/idols/deposit/resetdeposit': ['vcode ssid id yyaid', ''],
  '/idols/mine/sales': [
    'actid',
    'sales{goods[name price amount xsale refunds] stats{price amount xsale refunds}}',
  ],
  '/idols/mine/isaddress': ['yyaid chaddress', ''],
  '/idols/mine/status': [
    'id',
    `
      datas{
        id title ads ostype status memo isopen reserve isupdate iswithdraw lstday ostday donation
        deposit value joinstat coins isprepaid privacy cryptcode isaddressv2 isaddress export
        goods[id name price isprepaid bprice]
      }
    `,
  ],
  '/idols/refund/orders': ['id query? offset', 'list[id nickname title nums amount remark status]'],
  '/idols/refund': ['yyaid orderids smsid scode', ''],
  '/idols/refund/reject': ['yyaid orderids', ''],
  '/idols/refund/apply': ['id remark', ''],
  '/idols/refund/cancel': ['id', ''],
  '/idols/hcenter/security': ['id issegs data attchs', ''],
  '/idols/pkgroup/setexpire': ['id start expire', ''],
  '/idols/pkgroup/pkgcheck': ['pkgroup', 'detail{title desc ads start expire attachs{thumbs}}'],
  '/idols/pkgroup/pkstats': ['pkgroup', 'list[id donation site{avatar nickname}]'],
  '/idols/pkgroup/pkdetail': ['actids', 'datas{categories series}'],
  '/idols/pkgroup/activity': [
    'id',
    'list[id ads title site{avatar nickname}] activity{id start expire pkargs}',
  ],
  '/idols/pkgroup/quitgroup': ['id', ''],
  '/idols/pkgroup/quitforce': ['id ids', ''],
  '/idols/auction/stats': ['id', 'datas{stats list[userid avatar amount]}'],
  '/idols/auction/minprice': ['yyaid store', 'amount paiedAmount'],
  '/idols/auction/build': [
    'address remarks yyaid paytype channel amount goodsid nums',
    'charge ordersn',
  ],
  '/coopen/reserve': ['month', 'data[title week list[symd isreserve istoday]]'],
  '/coopen/check': ['starid', 'sitem{id reserve} islimit'],
  '/coopen/setads': ['id ads lads', ''],
  '/coopen/joinStar': ['symd', 'stars[id star avatar joinstat]'],
  '/idols/daysign/dolist': [
    'id bmtype offset limit',
    'list[userid stime tstats lstats user{avatar nick}]',
  ],
  '/idols/daysign/mine': [
    'id',
    'stats{tstats lstats ratio amount sign{title list[symd stats issign]}}',
  ],
  '/idols/daysign/build': [
    'address remarks yyaid paytype channel security items amount goodsid nums',
    'charge ordersn',
  ],
  '/idols/daysign/stats': ['id', 'stats{categories series{paystats signstats}}'],
} satisfies Calls
