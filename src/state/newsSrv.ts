import { defineModule } from './defineModule'

/** News posts and their comments. */
export const useNewsSrv = defineModule('newsSrv', () => ({}), {})
