import { defineModule } from './defineModule'

/** Orders of the campaigns: wishes, pets, group buying. */
export const useOtherSrv = defineModule('otherSrv', () => ({}), {})
