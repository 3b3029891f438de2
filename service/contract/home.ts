/*
 * Lists the fields for the home page, the search across areas and the start-up check. Unlike the
 * tables that import only types, it takes the values `RESOURCE` and `PICTURE` from other tables.
 * They are built into its strings while the module loads, so those files must be evaluated first.
 */
import type { Calls } from '.'
import { RESOURCE } from './resource'
import { PICTURE } from './star'

/**
 * Shared by the items of `toolset` and `fansclub`, so both kinds of shortcut keep the same fields.
 */
const SHORTCUT = 'name ads link islogin isindex color'

/**
 * Describes both `vitem` and `nver` in the response of `/tools/bootStrap`.
 */
const VERSION = 'isupdate vercode version url memo'

/**
 * Search results differ by kind: `market` and `skill` rows are keyed by `idstr`, the `custom`,
 * `idols` and `small` rows by `id`.
 */
export const home = {
  '/ads': ['ostype', 'ads[ads lads link title isinner issignin]'],
  '/indexv2/openads': ['offset limit', 'list[ads star periods stime]'],
  '/indexv2/configv4': [
    'skey',
    `
      datas{
        hiddenModule ioscheck isselect tabbar items color{btn font}
        toolset{left{img} item[${SHORTCUT}]} fansclub{left{img} item[${SHORTCUT}]}
        boxIcon{indexIcon starShow starInterview starPositive GoodMorningSaid}
        starShowData[id icon gicon stars[starid avatar star]]
        starInterviewData[id ostype title periods addtime ads] starConfig starMedias[${PICTURE}]
      }
    `,
  ],
  '/indexv2/starShow': ['ostype offset limit', 'list[title src ads avatar star addtime]'],
  '/gsearch': [
    'query',
    `
      list{
        resource[${RESOURCE}] custom[id ads name price] market[idstr ads status title amount]
        skill[idstr ads ostype title price]
        idols[id ads isexpire title value amount unit avatar nickname] small[id ads name amount]
      }
    `,
  ],
  '/tools/verlog': ['', 'list[stime vercode remark]'],
  '/tools/bootStrap': [
    'appCode ostype pushid device devices plform version vercode uniqueid',
    `vitem{${VERSION}} nver{${VERSION}}`,
  ],
} satisfies Calls
