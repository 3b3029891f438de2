/*
 * Lets a certified station offer its own items on the plaza and change them later. One request
 * does both: the form is checked in full first, then an id of 0 adds an offer and any other id
 * edits the station's existing one.
 */
import {
  area,
  countOf,
  number,
  refuse,
  text,
  uploadOf,
  uploadsOf,
  typedText,
  type Body,
} from '../../core/area'
import { config } from '../../core/config'
import { edit } from '../../core/edits'
import { byId, onCorrectedForm } from '../../core/once'
import { toHtml } from '../../core/webPage'
import { requireCertifiedStation } from '../station/stations'
import { thing } from './cards'
import { offer, plaza } from './plaza'

/** Requests with which a fan station publishes its items. */

function itemFields(body: Body) {
  const name = typedText(body.name, 100, '物品名称') || refuse('请填写物品名称')
  // An unknown tag becomes -1. hasOwn keeps inherited names such as "toString" from passing as
  // tags.
  return {
    name,
    icon: uploadOf(body.icon, '请上传物品宣传图'),
    desc: toHtml(typedText(body.desc, 5000, '物品描述') || refuse('请填物品描述信息')),
    attchs: { thumbs: uploadsOf(body.thumbs) },
    cashcoins: countOf(body.cashcoins, 'Kiv币'),
    lscore: countOf(body.lscore, '真爱值'),
    ulimit: countOf(body.ulimit, '账号限购'),
    climit: countOf(body.climit, '每日限购'),
    csize: countOf(body.csize, '库存'),
    tagid: Object.hasOwn(config.sqtags, text(body.tagid)) ? number(body.tagid) : -1,
  }
}

onCorrectedForm({ '/square/vcard/apply': byId })

area({
  '/square/vcard/apply': (call) => {
    const { me, body } = call
    const { id: stationid, starid } = requireCertifiedStation(me.id, 'F004')
    // The star comes from the station; the one in the form is ignored.
    const fields = { ...itemFields(body), starid }
    if (!number(body.id)) {
      const { name, icon, tagid, cashcoins, csize } = fields
      // Passing fields again replaces the defaults of offer(), such as its description and limits
      // of 0.
      const item = offer(thing(name, icon), tagid, cashcoins, csize, { ...fields, stationid })
      plaza.offers.unshift(item)
      return { id: item.id }
    }
    const item = plaza.offers.find((row) => row.id === number(body.id))
    // Also covers an id that matches no item, since undefined never equals the station's id.
    if (item?.stationid !== stationid) refuse('该物品不存在')
    if (fields.csize < item.cnums) refuse(`已兑换${item.cnums}件，库存不能更少`)
    // Changes the offer in place. fields has no id or cnums, so both survive the edit.
    edit('plazaItem', item.id, call, () => Object.assign(item, fields))
    return { id: item.id }
  },
})
