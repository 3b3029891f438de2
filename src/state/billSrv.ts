import { defineModule } from './defineModule'

/** The public account book of a fan station. */
export const useBillSrv = defineModule('billSrv', () => ({}), {})
