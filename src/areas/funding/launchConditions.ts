import type { IdCard, Station } from '@/state/userRecord'

/** What somebody needs to launch a project. */
export type LaunchCondition = 'phone' | 'station' | 'identity'

interface Launcher {
  phone?: string
  station: Pick<Station, 'status'> | null
  idcard: Pick<IdCard, 'status' | 'isverify'> | null
}

const REFUSED = 2
const isRefused = ({ status }: { status: number }) => Number(status) === REFUSED

/** What is still missing. Each screen asks for it in its own order. */
export function unmetConditions({
  phone,
  station,
  idcard,
}: Launcher): ReadonlySet<LaunchCondition> {
  const isMet: Record<LaunchCondition, boolean> = {
    phone: !!phone,
    // One under review will do.
    station: !!station && !isRefused(station),
    identity: !!idcard && !isRefused(idcard) && !!Number(idcard.isverify),
  }
  return new Set((Object.keys(isMet) as LaunchCondition[]).filter((name) => !isMet[name]))
}
