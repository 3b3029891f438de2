/*
 * Lists the fields for the wish, farm aid, pet food and animal charity campaigns. They share a
 * pattern: list and detail calls supply ids, and a `build` call starts a payment and returns
 * `charge` and `ordersn`. The import is type-only, so the cycle with `index.ts`, which imports
 * this table, doesn't exist at run time.
 */
import type { Calls } from '.'

/**
 * The same kind of record can have different fields in different calls. In the farm aid calls,
 * `stars` returns a star without `rank` and `star` returns one with it, while the rows of
 * `tuanList` hold only `star{star avatar}`. A new star field therefore has to be added to each
 * entry that carries it. `doShipEdit` requires just `id` and `status`; a request that leaves the
 * goods or the address alone can omit `goodsid`, `nsize` and `address`, which `doship` requires.
 */
export const campaign = {
  '/wishs/stats': ['', 'stats amount list'],
  '/wishs/build': ['amount paytype channel phone weixin remark id? orderid?', 'charge ordersn'],
  '/wishs/dosave': ['id remark weixin phone', ''],
  '/activity/helpFarmers/config': [
    '',
    `
      config{
        goods[goodsid name desc src price weight ttlweight saleweight] treeWeight citys
        txparty{name tel citykey city address}
      }
      mine{weight lweight ltimes goods}
    `,
  ],
  '/activity/helpFarmers/stars': ['', 'stars[starid star avatar tree weight]'],
  '/activity/helpFarmers/star': ['starid', 'star{starid star avatar tree weight rank}'],
  '/activity/helpFarmers/starUser': [
    'starid offset limit',
    'list[weight addtime user{nick avatar}]',
  ],
  '/activity/helpFarmers/tuanList': [
    'starid offset limit',
    'list[id status weight sales expire user{nick avatar} star{star avatar}]',
  ],
  '/activity/helpFarmers/mineTuans': ['', 'list[id status weight sales expire star{star avatar}]'],
  '/activity/helpFarmers/tuanDetail': [
    'tuanid',
    `
      datas{
        sn status starid tree weight stime expire star{star avatar} sponsor{nick avatar}
        users[weight addtime user{nick avatar}]
      }
    `,
  ],
  '/activity/helpFarmers/dotuan': ['tree starid', 'id'],
  '/activity/helpFarmers/build': ['goodsid nsize tuanid starid paytype channel', 'charge ordersn'],
  '/activity/helpFarmers/ships': [
    'offset limit',
    `
      list[
        id goodsid nsize weight status shipno shipname attchs{name tel citykey city address issend}
      ]
    `,
  ],
  '/activity/helpFarmers/doship': ['id goodsid nsize address', ''],
  '/activity/helpFarmers/doShipEdit': ['id status goodsid? nsize? address?', ''],
  '/activity/alipay/order': ['', 'datas{nsize list[paytime user{avatar nick}]}'],
  '/activity/petfood/main': [
    '',
    'weight config{days ftype datas fratio sratio} news{item[link image title]}',
  ],
  '/activity/petfood/rank': ['offset limit', 'list[starid star{star} ttlFoods]'],
  '/activity/petfood/urank': ['starid offset limit', 'list[user{nick} ttlFoods]'],
  '/activity/petfood/build': ['channel starid paytype ftype days email', 'charge ordersn'],
  '/activity/gongyi/pets/dolist': [
    'offset limit',
    'list[id name age sex avatar remark status] share{title link text}',
  ],
  '/activity/gongyi/pets/detail': [
    'id',
    `
      pet{
        name species sex age ads orgs siteid desc thumbs status ischeck lprice foodid foods
        sharetitle sharelink sharetext
      }
    `,
  ],
  '/activity/gongyi/pets/donation': ['petid offset limit', 'list[userid user{avatar nick} amount]'],
  '/activity/gongyi/pets/build': [
    'amount paytype channel nsize petid ostype foodid remark items starid',
    'charge ordersn',
  ],
} satisfies Calls
