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

/** The user's fan station with its real-name record, and the stations to which the user subscribes. */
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
     * Returns whether the user has a permission in their fan station, to show or hide elements. Returns true without a
     * station: pages that require one check that themselves.
     */
    getMethod(code: string): boolean {
      const { station } = this
      return !station || !!station.issuper || !!station.role?.access?.includes(code)
    },

    /**
     * Like `getMethod`, for taps: shows the reason if the permission is missing, and reloads the user, who may have got
     * it since.
     */
    hasRight(code: string, refusal = '您暂无该权限'): boolean {
      const isAllowed = this.getMethod(code)
      if (!isAllowed) showObstacle(refusal)
      return isAllowed
    },

    /** Returns whether the user heads their fan station. Some services mark only its owner. */
    isHead(): boolean {
      const { station } = this
      return !!station && (!!station.issuper || station.userid === this.mine.id)
    },

    /**
     * Returns whether the user's fan station is a member of a star's council. Only its head can use the council's
     * pages.
     */
    isOnCouncil(starid: number): boolean {
      const { station } = this
      return station?.isCouncil === 1 && station?.starid === starid
    },

    isCouncilHead(starid: number): boolean {
      return this.isOnCouncil(starid) && this.station!.userid === this.mine.id
    },

    loadSubscribs(args: PagingArgs = {}) {
      return this.loadRows('subscribs', APIPATH.site_mysubscribs, args, { offsetField: 'start' })
    },
  },
  profile,
)
