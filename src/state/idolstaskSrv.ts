import { defineModule } from './defineModule'

/** Fans' task submissions and their checks. */
export const useIdolstaskSrv = defineModule('idolstaskSrv', () => ({}), {})
