import { defineModule } from './defineModule'

/** Custom merchandise. */
export const useCmSrv = defineModule('cmSrv', () => ({}), {})
