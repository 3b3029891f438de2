/*
 * Serves the public page of a station, lets its administrators edit the profile and keeps the list
 * of subscriptions. A subscription is one row with a user and a station, and all counts and flags
 * are worked out from these rows on each request. Deleting an account also removes its rows.
 */
import { ONLINE } from '@/areas/funding/projectRecord'
import type { PublicStation } from '@/areas/funding/consoleRecord'
import type { StationStats } from '@/areas/station/stationService'
import type { SubscribedStation } from '@/state/userRecord'
import { area, number, page, refuse, text } from '../../core/area'
import { db, idOf, onAccountDeletion, records } from '../../core/db'
import { edit } from '../../core/edits'
import { toHtml } from '../../core/webPage'
import { nameFrom } from '../account/sameName'
import { projectsOf } from '../funding/projects'
import { isVerified } from '../identity/identity'
import {
  certifiedStations,
  requireStation,
  findStation,
  isReservedName,
  marksOf,
  NAME_RESERVED,
  stationById,
  type StationRecord,
} from './stations'

/** Public profiles of the stations, and their subscribers. */

const kept = records(() => ({
  subscribers: [{ userid: idOf('小满'), station: 801 }],
}))

const countsOf = ({ id }: StationRecord): StationStats => ({
  subscribs: kept.subscribers.filter(({ station }) => station === id).length,
  activitys: projectsOf(id).filter(({ status }) => status === ONLINE).length,
})

/**
 * Without a station, all rows of the user go. With one, a row stays if its user or its station
 * differs: `unsubscribe(5, 801)` keeps user 5's row for 802.
 */
function unsubscribe(userid: number, station?: number) {
  kept.subscribers = kept.subscribers.filter(
    (row) => row.userid !== userid || (station !== undefined && row.station !== station),
  )
}

onAccountDeletion(({ id }) => unsubscribe(id))

const subscribed = (station: StationRecord): SubscribedStation => {
  // `refid` is the user id of the head, while `id` is the station's own.
  const { id, userid: refid, name, avatar } = station
  return { id, refid, name, avatar, ...countsOf(station) }
}

/**
 * A visitor who isn't logged in has no id. `undefined` matches no row, so the result is false.
 */
const isSubscribed = (userid: number | undefined, { id }: StationRecord) =>
  kept.subscribers.some((row) => row.userid === userid && row.station === id)

function toPublic(station: StationRecord, viewer?: number): PublicStation {
  const { id, userid, name, desc, avatar, isnotify } = station
  return {
    id,
    userid,
    name,
    avatar,
    desc: toHtml(desc),
    ...countsOf(station),
    ...marksOf(station),
    isnotify: Number(isnotify),
    iscertified: Number(isVerified(userid)),
    issubscrib: Number(isSubscribed(viewer, station)),
  }
}

const LIMITS = { name: 64, desc: 200 }

area({
  '/user/site/stats': ({ me }) => ({ stats: countsOf(requireStation(me.id)) }),

  // Finds a station by the user id of its head.
  '/idols/index/station': ({ user, body }) => {
    // Searches certified stations only, so the head of an uncertified one gets the same refusal as
    // an unknown user.
    const found = certifiedStations().find(({ userid }) => userid === number(body.userid))
    return { station: toPublic(found ?? refuse('粉丝站不存在'), user?.id) }
  },

  // Empty fields keep their old value.
  '/user/site/editinfo': (call) => {
    const { me, body } = call
    const station = requireStation(me.id, 'O003')
    const name = nameFrom(body.name)
    const [desc, avatar] = [text(body.desc).trim(), text(body.avatar).trim()]
    if (name.length > LIMITS.name) refuse(`名称不能超过${LIMITS.name}个字`)
    // Sending the current name again skips this check, so a form can be saved with just another
    // field changed.
    if (name !== station.name && isReservedName(name, station)) refuse(NAME_RESERVED)
    if (desc.length > LIMITS.desc) refuse(`简介不能超过${LIMITS.desc}个字`)
    // The current avatar is accepted as it is. A new one must be an uploaded file.
    if (avatar && avatar !== station.avatar && !db.files.has(avatar)) refuse('请上传头像')
    // Spreading an empty string adds nothing, so an empty field is left out and can't overwrite
    // the stored value. This also means that a description can't be cleared here.
    const fields = { ...(name && { name }), ...(desc && { desc }), ...(avatar && { avatar }) }
    edit('station', station.id, call, () => Object.assign(station, fields))
  },

  '/user/site/subscrib': ({ me, body }) => {
    const { id } = findStation(number(body.sid)) ?? refuse('粉丝站不存在')
    // The old row is removed even when subscribing. Repeated requests therefore leave one row and
    // count once, and a status of 0 simply ends here.
    unsubscribe(me.id, id)
    if (number(body.status)) kept.subscribers.push({ userid: me.id, station: id })
  },

  '/user/site/mysubscribs': ({ me, body }) => {
    const mine = kept.subscribers.filter(({ userid }) => userid === me.id)
    return { list: page(mine, body).map(({ station }) => subscribed(stationById(station))) }
  },
})
