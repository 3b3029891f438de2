/*
 * Lists the request and response fields for cards, activities and prize draws that are paid with
 * coins. `/square/index/main` delivers a first selection of both cards and activities in one
 * response, and the list and detail calls return the same fields, so one shape serves throughout.
 * Under `/square/vcard` are the calls of the issuing side, which publish cards and ship what was
 * won or bought.
 */
import type { Calls } from '.'

/**
 * Used five times in four responses. In `cachs` of the main call it sits two lists deep: the outer
 * rows are tags, the inner ones the cards of that tag.
 */
const CARD = `
  id name icon ostype ustype expire lamount mamount cashcoins csize cnums climit ulimit lscore
  starid tagid desc attchs sharetext isexpire
`

/**
 * Shared by the main call, `listActs` and the activity detail, so a field added here reaches all
 * three.
 */
const ACTIVITY = `
  id ostype title ads desc price start expire joins step nsize incre isrefunds refundRatio sharetext
`

/**
 * `/square/mine/vcards` spells out its fields instead of using `CARD`, because its rows also carry
 * `ratio`, `isuse` and `site`. A change to `CARD` does not reach it.
 */
export const plaza = {
  '/square/index/main': [
    '',
    `
      config{shakeCoins ostype ustype} nsize shakes[${CARD}] acts[${ACTIVITY}]
      cachs[tagid tag list[${CARD}]]
    `,
  ],
  '/square/index/listCash': [
    'query? ostype? mincoins? maxcoins? tagid? starid ustype? station? offset limit',
    `cashs[${CARD}]`,
  ],
  '/square/index/cashDetail': ['id', `datas{${CARD}}`],
  '/square/index/doCash': ['id', ''],
  '/square/index/doShake': ['', 'goods{id icon name}'],
  '/square/acts/listActs': ['offset limit', `list[${ACTIVITY}]`],
  '/square/acts/detail': ['id', `datas{${ACTIVITY}}`],
  '/square/acts/joinUser': ['', 'joins'],
  '/square/acts/auctionStats': ['id', 'list[userid avatar amount]'],
  '/square/acts/minPrice': ['id', 'coins paiedCoins'],
  '/square/acts/doAuction': ['id coins', ''],
  '/square/acts/doLottery': ['id', 'goods{id icon name}'],
  '/square/mine/vcards': [
    'isuse ustype? offset limit',
    'mcards[id name icon ostype ustype lamount mamount ratio expire isuse site attchs]',
  ],
  '/square/mine/unUseCards': ['ustype', 'mcards'],
  '/square/mine/setVcardShip': ['id address', ''],
  '/square/vcard/apply': [
    'id thumbs starid tagid ostype lscore climit ulimit desc name icon csize cashcoins',
    'id',
  ],
  '/square/vcard/nsize': ['starid', 'nsize'],
  '/square/vcard/stats': ['', 'stats{nsize vsize usize dsize}'],
  '/square/vcard/mine': ['offset limit', `list[${CARD}]`],
  '/square/vcard/snitem': [
    'offset limit',
    `
      list[
        id vcardid name icon ostype nums stime
        attchs{address{id name tel citykey city address} logistics{express expressco trackno link}}
      ]
    `,
  ],
  '/square/vcard/doship': ['id vcardid trackno express', ''],
} satisfies Calls
