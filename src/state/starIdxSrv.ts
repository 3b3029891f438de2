import { defineModule } from './defineModule'

/** Configuration of the star communities, fan profiles and ranks. */
export const useStarIdxSrv = defineModule('starIdxSrv', () => ({}), {})
