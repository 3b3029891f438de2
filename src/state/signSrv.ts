import { defineModule } from './defineModule'

/** Funding projects of the daily check-in. */
export const useSignSrv = defineModule('signSrv', () => ({}), {})
