import { defineModule } from './defineModule'

/** Help centre and tickets. */
export const useHcenterSrv = defineModule('hcenterSrv', () => ({}), {})
