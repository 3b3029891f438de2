import { defineModule } from './defineModule'

/** Orders of the goods station. */
export const useSiteSrv = defineModule('siteSrv', () => ({}), {})
