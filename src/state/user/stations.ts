import { APIPATH } from '@/libs/config'
import { showObstacle } from '@/libs/core'
import type { PagingArgs } from '../defineModule'
import { definePart } from '../part'
import {
  toIdCard,
  type IdCard,
  type SentIdCard,
  type Station,
  type SubscribedStation,
} from '../userRecord'
import { profile } from './profile'

/** The user's own fan station with the real name behind it, and those that they subscribe to. */
export const stations = definePart(
  () => ({
    idcard: null as IdCard | null,
    station: null as Station | null,
    subscribs: [] as SubscribedStation[],
  }),
  {
    setIdCard(card?: SentIdCard) {
      if (card) this.idcard = toIdCard(card)
    },

    setStation<Field extends keyof Station>({
      name,
      value,
    }: {
      name: Field
      value: Station[Field]
    }) {
      if (this.station) this.station[name] = value
    },

    /**
     * Whether the user may do something in their fan station, for what is drawn. Without a station nothing is
     * refused here: the pages that need one say so themselves.
     */
    getMethod(code: string): boolean {
      const { station } = this
      return !station || !!station.issuper || !!station.role?.access?.includes(code)
    },

    /** The same when something is tapped. Who lacks the right reads it, and the phone looks whether it still is so. */
    hasRight(code: string, refusal = '您暂无该权限'): boolean {
      const isAllowed = this.getMethod(code)
      if (!isAllowed) showObstacle(refusal)
      return isAllowed
    },

    /** Whether the user's fan station sits on the council of a star; its head alone runs the office. */
    isOnCouncil(starid: number): boolean {
      const { station } = this
      return Number(station?.isCouncil) === 1 && Number(station?.starid) === Number(starid)
    },

    isCouncilHead(starid: number): boolean {
      return this.isOnCouncil(starid) && this.station!.userid === this.mine.id
    },

    loadSubscribs(args: PagingArgs = {}) {
      return this.loadRows('subscribs', APIPATH.site_mysubscribs, args, { place: 'start' })
    },
  },
  profile,
)
