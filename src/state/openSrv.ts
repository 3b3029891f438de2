import { defineModule } from './defineModule'

/** Reservations of splash-screen days. */
export const useOpenSrv = defineModule('openSrv', () => ({}), {})
