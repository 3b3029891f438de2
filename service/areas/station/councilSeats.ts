/*
 * Keeps one record per station that is on the council or has applied, and tells the two states
 * apart by `isAdmitted`. Changes replace the whole record through `put`.
 */
import { records } from '../../core/db'

/** Stations on the council of their star, and applicants with links to their past work. */

interface Seat {
  sid: number
  isAdmitted: boolean
  links: string[]
}

const kept = records(() => ({
  seats: [
    { sid: 804, isAdmitted: true, links: ['https://weibo.example/linxia-birthday'] },
    { sid: 805, isAdmitted: false, links: ['https://weibo.example/linxia-letters'] },
  ] as Seat[],
}))

const seatOf = (sid: number) => kept.seats.find((seat) => seat.sid === sid)

export const isOnCouncil = (sid: number) => !!seatOf(sid)?.isAdmitted
/**
 * Without a record this compares undefined with false, so a station that never applied isn't an
 * applicant.
 */
export const hasApplied = (sid: number) => seatOf(sid)?.isAdmitted === false
export const linksOf = (sid: number) => seatOf(sid)?.links ?? []

export function freeSeat(sid: number) {
  kept.seats = kept.seats.filter((seat) => seat.sid !== sid)
}

/**
 * The default for `links` is evaluated before `freeSeat` deletes the record, so admission keeps
 * the applicant's links.
 */
function put(sid: number, isAdmitted: boolean, links = linksOf(sid)) {
  freeSeat(sid)
  kept.seats.push({ sid, isAdmitted, links })
}

export const takeSeat = (sid: number) => put(sid, true)
export const applyForSeat = (sid: number, links: string[]) => put(sid, false, links)
