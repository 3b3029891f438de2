import { GRANTED, OPEN, PROFILE } from '@/areas/star/reviewCase'
import type { Star } from '@/areas/star/starSrv'
import { area, isOwnFile, number, refuse, text, type Body } from '../../core/area'
import { config } from '../../core/config'
import { nextId } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { addDesk } from '../../core/operator'
import { starOf, stars } from './stars'
import { decide, onGranted, suggest, suggestions } from './suggestions'

/** The profiles of the stars, which fans write and staff look at. */

type Profile = Omit<Star, 'id' | 'status'>

const isDay = (day: string) =>
  /^\d{4}-\d{2}-\d{2}$/.test(day) && !Number.isNaN(Date.parse(`${day}T00:00Z`))

/** The number of a name in a table of the configuration, of which 0 is none. */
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
    description: words('description', 2000, '请填写明星简介'),
    constellation: numberIn(config.stars.constellation, body.constellation),
    ostype: numberIn(config.stars.ostype, body.ostype),
    // Of the link of a person's page only the account number is kept.
    weiboid: /\d{5,}/.exec(text(body.weibo))?.[0] ?? '',
    superlink: text(body.superlink).trim().slice(0, 500),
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

    // What nobody has given yet is taken at once, so that fans can go on with their star.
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

/** What a profile has other than another one, also only where this had nothing, say. */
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

/** What else is suggested for a profile is compared with how it stands from now on. */
function change(star: Star, changes: object) {
  Object.assign(star, changes)
  for (const item of suggestions.list) {
    if (item.reftype !== PROFILE || item.refid !== star.id || item.status !== OPEN) continue
    const datas = { ...star, ...changesOf(item.odatas, item.datas) }
    Object.assign(item, { odatas: { ...star }, datas })
    // It says already what was wanted.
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
