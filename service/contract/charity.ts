/*
 * Lists the fields for charity projects, their orders and the star rankings built on donations.
 * The `/benefit` calls browse projects and organisations and lead to `/benefit/order/build`, which
 * returns the payment's `charge` and `ordersn`. The `/benefit/gysite` calls deal with stars'
 * rankings and certified donations. Two shared strings keep repeated rows the same.
 */
import type { Calls } from '.'

/**
 * The short form of a project, for rows only. `/benefit/detail` uses it for its `list` but spells
 * out the longer `data` record itself, so a field added here doesn't reach `data`.
 */
const DONATION = 'id title ads sprice cregion cgyfeedback isoperate'

/**
 * Shared by `main` and `dorank`. `postats` returns rows without `score` and `times`, so it has its
 * own list.
 */
const STAR_RANK = 'rank starid star avatar score amount times'

export const charity = {
  '/benefit/index': [
    'size shortname',
    `orgs[id icon title] ttlorgs ttlpros category[name list[${DONATION}]]`,
  ],
  '/benefit/dolist': [
    'maxprice? minprice? query? region? gyfeedback? gyobject? btorgid? offset',
    `list[${DONATION}]`,
  ],
  '/benefit/config': ['', 'config{region rktype gyfeedback gyobject ratiofee}'],
  '/benefit/detail': [
    'id',
    `
      data{
        id title desc ads pics price unit minsize cregion cgyobject gyfeedback isoperate btorgid org
        oicon sharetext
      }
      list[${DONATION}]
    `,
  ],
  '/benefit/orgs': ['orgid', 'orgs{icon title cregion desc}'],
  '/benefit/order/build': [
    `
      paytype channel items vcardid eftimg? serialno? amount? yyaid? starid star? anonymous email? address?
    `,
    'charge ordersn',
  ],
  '/benefit/gysite/main': ['', `datas{irank[${STAR_RANK}]}`],
  '/benefit/gysite/dorank': ['rtype query? offset limit', `list[${STAR_RANK}]`],
  '/benefit/gysite/douser': [
    'starid offset limit',
    'users[userid score amount times user{avatar nick}]',
  ],
  '/benefit/gysite/postats': ['projectid offset limit', 'stars[starid star avatar amount rank]'],
  '/benefit/gysite/dolist': [
    'starid gyobject query offset limit',
    'list[id status gyproject gyprojects gyorgs goods nickname addtime ads ordstr]',
  ],
  '/benefit/gysite/dodetail': [
    'id',
    'datas{star gyprojects goods nickname gyorgs addtime thumbs sharetext}',
  ],
  '/benefit/gysite/dostats': ['starid', 'datas{star avatar rank stats tsize sharetext}'],
  '/benefit/gysite/docertify': [
    'starid addtime gyobject gyobjects gyorg gyorgs gyproject gyprojects goods amount desc thumbs',
    '',
  ],
  '/benefit/gysite/doprojects': ['title contact icon name ads gyobject', 'datas'],
  '/benefit/gysite/projects': ['query btorgid', 'projects[id name]'],
  '/benefit/gysite/orgs': ['', 'btorgs[id name]'],
} satisfies Calls
