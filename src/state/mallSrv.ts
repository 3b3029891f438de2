import { defineModule } from './defineModule'

/** The official mall. */
export const useMallSrv = defineModule('mallSrv', () => ({}), {})
