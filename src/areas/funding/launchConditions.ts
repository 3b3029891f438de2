import { REFUSED, type IdCard, type Station } from '@/state/userRecord'

/** Requirements for launching a project. */
export type LaunchCondition = 'phone' | 'station' | 'identity'

interface Launcher {
  phone?: string
  station: Pick<Station, 'status'> | null
  idcard: Pick<IdCard, 'status' | 'isverify'> | null
}

const isRefused = ({ status }: { status: number }) => status === REFUSED

/** Returns the requirements that are not met. Each screen decides in which order it asks for them. */
export function unmetConditions({
  phone,
  station,
  idcard,
}: Launcher): ReadonlySet<LaunchCondition> {
  const isMet: Record<LaunchCondition, boolean> = {
    phone: !!phone,
    // A station under review is sufficient.
    station: !!station && !isRefused(station),
    identity: !!idcard && !isRefused(idcard) && !!idcard.isverify,
  }
  return new Set((Object.keys(isMet) as LaunchCondition[]).filter((name) => !isMet[name]))
}
