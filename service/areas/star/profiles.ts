import { GRANTED, OPEN, PROFILE } from '@/areas/star/reviewCase'
import type { Star } from '@/areas/star/starSrv'
import { area, isOwnFile, number, refuse, text, typedText, type Body } from '../../core/area'
import { config } from '../../core/config'
import { nextId } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { addDesk } from '../../core/operator'
import { starOf, stars } from './stars'
import { decide, onGranted, suggest, suggestions } from './suggestions'

/** Profiles of the stars. Fans write them, and staff or other fans approve the changes. */

type Profile = Omit<Star, 'id' | 'status'>

const isDay = (day: string) =>
  /^\d{4}-\d{2}-\d{2}$/.test(day) && !Number.isNaN(Date.parse(`${day}T00:00Z`))

/** Returns the index of a name in a table of the configuration, or 0. */
const numberIn = (names: readonly string[], value: unknown) =>
  names[number(value)] ? number(value) : 0

function readProfile(body: Body): Profile {
  const words = (field: string, most: number, missing: string) => {
    const typed = text(body[field]).trim()
    return typed && typed.length <= most ? typed : refuse(missing)
  }
  const picture = (field: string, missing: string) => {
    const path = text(body[field])
    return isOwnFile(path) ? path : refuse(missing)
  }
  const day = (field: string, missing: string) => {
    const given = text(body[field])
    return isDay(given) ? given : refuse(missing)
  }
  const occupation = text(body.occupation).split(',')
  const known = config.stars.occupation.filter((name) => occupation.includes(name))
  const gender = number(body.gender)
  return {
    gender: [1, 2].includes(gender) ? gender : refuse('请选择性别'),
    star: words('star', 16, '请输入明星名称'),
    cover: picture('cover', '请上传明星封面图'),
    avatar: picture('avatar', '请上传明星头像'),
    birthday: day('birthday', '请填写明星生日'),
    alname: words('alname', 64, '请填写粉丝昵称'),
    hisdebut: day('hisdebut', '请填写明星出道日'),
    occupation: known.join(',') || refuse('请填写明星职业'),
    description: typedText(body.description, 2000, '明星简介') || refuse('请填写明星简介'),
    constellation: numberIn(config.stars.constellation, body.constellation),
    ostype: numberIn(config.stars.ostype, body.ostype),
    // Only the account number is kept from the link.
    weiboid: /\d{5,}/.exec(text(body.weibo))?.[0] ?? '',
    superlink: typedText(body.superlink, 500, '微博超话链接'),
  }
}

onCorrectedForm({ '/starv2/index/addstar': unchangeable })

area({
  '/starv2/index/star': ({ body }) => ({ star: starOf(body.starid) }),

  '/starv2/index/addstar': ({ me, body }) => {
    if (!me.phone) refuse('编辑爱豆信息需绑定手机认证哟!')
    const star = number(body.id) ? starOf(body.id) : undefined
    const profile = readProfile(body)
    if (stars.list.some((other) => other !== star && other.star === profile.star)) {
      refuse('该明星已存在')
    }
    if (!star) return void stars.list.push({ id: nextId('star', 1001), ...profile, status: 0 })

    // Missing fields are filled without approval, so that fans can join the star right away.
    change(
      star,
      changesOf(star, profile, (before) => !before),
    )
    if (!Object.keys(changesOf(star, profile)).length) return
    suggest({
      userid: me.id,
      starid: star.id,
      refid: star.id,
      reftype: PROFILE,
      concerned: [],
      title: `修改${star.star}的资料`,
      tab: '编辑明星信息',
      odatas: { ...star },
      datas: { ...profile },
    })
  },
})

/** Returns the fields that differ. `counts` can limit them by their old value, for example to empty ones. */
const changesOf = (
  before: object,
  after: object,
  counts: (value: unknown) => boolean = () => true,
) =>
  Object.fromEntries(
    Object.entries(after).filter(([field, value]) => {
      const old = (before as Record<string, unknown>)[field]
      return value !== old && counts(old)
    }),
  )

/** Changes a profile, and updates the open suggestions about it so that they compare with the new state. */
function change(star: Star, changes: object) {
  Object.assign(star, changes)
  for (const item of suggestions.list) {
    if (item.reftype !== PROFILE || item.refid !== star.id || item.status !== OPEN) continue
    const datas = { ...star, ...changesOf(item.odatas, item.datas) }
    Object.assign(item, { odatas: { ...star }, datas })
    // The profile already has the suggested values.
    if (!Object.keys(changesOf(star, datas)).length) decide(item, GRANTED)
  }
}

onGranted(PROFILE, ({ refid, odatas, datas }) => change(starOf(refid), changesOf(odatas, datas)))

addDesk('stars', {
  title: '新明星',
  rows: () =>
    stars.list
      .filter(({ status }) => !status)
      .map(({ id, star, occupation }) => ({
        id,
        text: `${star} · ${occupation}`,
        actions: ['通过'],
      })),
  actions: {
    通过: ({ id }) => void (starOf(id).status = 1),
  },
})
