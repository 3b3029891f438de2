/*
 * Maps paths to pairs of strings: the fields of the request, then those of the response. Brackets
 * hold the fields of a list's rows, braces those of a single record, and `?` marks a request field
 * that may be left out.
 */
import type { Calls } from '.'

/**
 * `satisfies` checks the entries against `Calls` but keeps the exact paths in the type of `mall`,
 * which a type annotation would lose.
 */
export const mall = {
  '/mall/index/config': ['', 'config{tags[id name]} list[id logo name]'],
  '/mall/index/shop': ['id', 'shop{logo name goods subscribs issub desc}'],
  '/mall/index/goods': [
    'tagid? query? shopid? search? offset limit',
    'list[id name ads adssize link sales amount shop{logo name}]',
  ],
  '/mall/index/detail': [
    'id',
    `
      datas{
        id name ads desc thumbs minprice amount sales postage remtepostage isremark shopid sharelink
        sharetext goods[id name price ads store xstore memo maxbuy green] remarks[name isempty]
        shop{name logo desc}
      }
    `,
  ],
  '/mall/index/build': ['paytype channel items address remarks vcardid', 'charge ordersn'],
  '/mall/index/buystats': ['goodsid', 'stats'],
  '/mall/index/subscrib': ['status shopid', ''],
  '/mall/index/mysubscribs': ['start', 'list[id name avatar subscribs activitys]'],
} satisfies Calls
