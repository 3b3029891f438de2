import { defineModule } from './defineModule'

/** The council of station heads. */
export const useCouncilSrv = defineModule('councilSrv', () => ({}), {})
