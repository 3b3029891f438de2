import { defineModule } from './defineModule'

/** Interviews of the fan radio. */
export const useBroadcastSrv = defineModule('broadcastSrv', () => ({}), {})
