/*
 * Lists the request and response fields for running a fan station: its profile, levels, team,
 * payouts, council and the payments it receives. `/idols/index/station` finds a station by
 * `userid` and returns its `id`. The team and level calls take a `sid` instead, except the team
 * list, whose request is empty. Council calls take a `starid`, apart from `dtevent`, which takes a
 * `sid`. Payments answer with `charge` and `ordersn`, and `/thirdpay` returns the order with the
 * fields of `order.ts`.
 */
import type { Calls } from '.'
import { ORDER } from './order'

/**
 * The three `/thirdpay` payments share `paytype channel yyaid items amount vcardid`. `benefit`
 * adds the star and the donor's contact fields, and `custom` adds `address` and `remark`, so a new
 * common field has to be added to all three. For payouts, a row of `waitchecklist` carries a
 * `depositid`, while `/idols/deposit` and `docheck` call their key `id`. `access` in
 * `/config/site` occurs twice: the outer one is a record, the inner one a list of groups.
 */
export const station = {
  '/config/site': ['', 'access{roler access[title list[method title desc]]}'],
  '/user/site/stats': ['sid', 'stats{subscribs activitys}'],
  '/user/site/certify': ['weibo pftype star name starid thumb', ''],
  '/user/site/subscrib': ['status sid refid', ''],
  '/user/site/mysubscribs': ['start', 'list[id refid name avatar subscribs activitys]'],
  '/user/site/editinfo': ['sid name avatar desc', ''],
  '/user/site/query': ['query', 'site{id name}'],
  '/user/site/swicher': ['sid weibo phone writer idcardF idcardB idcardS', ''],
  '/idols/index/station': [
    'userid',
    `
      station{
        id userid name desc avatar isnotify iscertified issubscrib subscribs activitys uidstr didstr
        tidstr qidstr
      }
    `,
  ],
  '/idols/sitelevel/stats': [
    'sid',
    `
      stats{
        score oscore tscore uscore olevel tlevel ulevel stime
        attchs{issafe avgzm isrecord records idcheck safeuser}
      }
    `,
  ],
  '/idols/sitelevel/logs': ['sid start limit', 'list[title lmsg score ttlscore stime]'],
  '/idols/deposit/docheck': ['id status remark', ''],
  '/idols/deposit': [
    'id',
    `
      datas{
        amount status stime dotime feetype servicefee coinfee remark alipay bank
        users[userid nick avatar phone role status stime]
      }
    `,
  ],
  '/idols/payment/projects': ['sid offset limit', 'list[id title ads lstAmount]'],
  '/idols/deposit/waitchecklist': ['sid', 'items[depositid title ads amount dremark]'],
  '/thirdpay': ['id issegs', `datas{${ORDER}}`],
  '/thirdpay/resource': ['paytype channel yyaid items amount vcardid', 'charge ordersn'],
  '/thirdpay/benefit': [
    'paytype channel yyaid items amount vcardid starid star anonymous email address',
    'charge ordersn',
  ],
  '/thirdpay/custom': [
    'paytype channel yyaid items amount vcardid address remark',
    'charge ordersn',
  ],
  '/idols/teamer': [
    '',
    `
      list[
        userid role access issuper isfinance phone isverify status zmscore iszmchk zmattchs
        user{userid nick avatar}
      ]
    `,
  ],
  '/idols/teamer/finance': ['sid isfinance userids', ''],
  '/idols/teamer/search': ['query sid offset limit', 'list[id nickname avatar]'],
  '/idols/teamer/adduser': ['sid userid role access', ''],
  '/idols/teamer/edituser': ['sid userid role access oaccess', ''],
  '/idols/teamer/deluser': ['sid userid', ''],
  '/idols/teamer/logger': ['sid offset limit', 'list[stime opuser{nick} user{nick} remark]'],
  '/idols/teamer/isnotify': ['sid issafe', ''],
  '/idols/council/apply': ['starid remarks', ''],
  '/idols/council/apstatus': ['starid', 'optypes'],
  '/idols/council/main': ['starid', 'payStats{daily[name value]} evtSites[sid name avatar nsize]'],
  '/idols/council/events': ['starid sid offset limit', 'list[id title data addtime status]'],
  '/idols/council/members': ['starid', 'list[id userid avatar status]'],
  '/idols/council/sites': ['starid query offset limit', 'list[id name avatar]'],
  '/idols/council/dtevent': ['sid optype remark thumbs', ''],
} satisfies Calls
