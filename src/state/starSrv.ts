import { defineModule } from './defineModule'

/** The stars. */
export const useStarSrv = defineModule('starSrv', () => ({}), {})
