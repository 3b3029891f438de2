import { defineModule } from './defineModule'

/** Charity ranks, proofs and certificates. */
export const useGySiteSrv = defineModule('gySiteSrv', () => ({}), {})
