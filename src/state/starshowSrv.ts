import { defineModule } from './defineModule'

/** Star figures of the talent shows. */
export const useStarshowSrv = defineModule('starshowSrv', () => ({}), {})
