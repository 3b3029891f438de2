import { defineModule } from './defineModule'

/** Daily tasks and sign-in. */
export const useDailySrv = defineModule('dailySrv', () => ({}), {})
