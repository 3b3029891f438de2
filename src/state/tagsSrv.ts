import { defineModule } from './defineModule'

/** Tags of pictures. */
export const useTagsSrv = defineModule('tagsSrv', () => ({}), {})
