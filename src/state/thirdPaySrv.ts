import { defineModule } from './defineModule'

/** Orders that another person pays. */
export const useThirdPaySrv = defineModule('thirdPaySrv', () => ({}), {})
