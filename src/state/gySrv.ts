import { defineModule } from './defineModule'

/** Charity projects and their configuration. */
export const useGySrv = defineModule('gySrv', () => ({}), {})
