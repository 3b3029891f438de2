import { ONLINE } from '@/areas/funding/projectRecord'
import type { StationStats } from '@/areas/station/stationService'
import type { SubscribedStation } from '@/state/userRecord'
import { area, number, page, refuse, text } from '../../core/area'
import { db, onGone, records } from '../../core/db'
import { projectsOf } from '../funding/projects'
import { demandStation, findStation, stationWith, type StationRecord } from './stations'

/** What a station shows of itself, and who subscribes to it. */

const kept = records(() => ({
  subscribers: [{ userid: 10086201, station: 801 }],
}))

export const countsOf = ({ id }: StationRecord): StationStats => ({
  subscribs: kept.subscribers.filter(({ station }) => station === id).length,
  activitys: projectsOf(id).filter(({ status }) => status === ONLINE).length,
})

function unsubscribe(userid: number, station?: number) {
  kept.subscribers = kept.subscribers.filter(
    (row) => row.userid !== userid || (station !== undefined && row.station !== station),
  )
}

onGone(({ id }) => unsubscribe(id))

const subscribed = (station: StationRecord): SubscribedStation => {
  const { id, userid: refid, name, avatar } = station
  return { id, refid, name, avatar, ...countsOf(station) }
}

const LIMITS = { name: 64, desc: 200 }

area({
  '/user/site/stats': ({ me }) => ({ stats: countsOf(demandStation(me.id)) }),

  // A field that comes empty stays as it is.
  '/user/site/editinfo': ({ me, body }) => {
    const station = demandStation(me.id, 'O003')
    const [name, desc, avatar] = [body.name, body.desc, body.avatar].map((sent) =>
      text(sent).trim(),
    ) as [string, string, string]
    if (name.length > LIMITS.name) refuse(`名称不能超过${LIMITS.name}个字`)
    if (desc.length > LIMITS.desc) refuse(`简介不能超过${LIMITS.desc}个字`)
    if (avatar && avatar !== station.avatar && !db.files.has(avatar)) refuse('请上传头像')
    Object.assign(station, {
      ...(name && { name }),
      ...(desc && { desc }),
      ...(avatar && { avatar }),
    })
  },

  '/user/site/subscrib': ({ me, body }) => {
    const { id } = findStation(number(body.sid)) ?? refuse('粉丝站不存在')
    unsubscribe(me.id, id)
    if (number(body.status)) kept.subscribers.push({ userid: me.id, station: id })
  },

  '/user/site/mysubscribs': ({ me, body }) => {
    const mine = kept.subscribers.filter(({ userid }) => userid === me.id)
    return { list: page(mine, body).map(({ station }) => subscribed(stationWith(station))) }
  },
})
