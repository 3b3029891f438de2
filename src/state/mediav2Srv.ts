import { defineModule } from './defineModule'

/** Picture posts of the star communities. */
export const useMediav2Srv = defineModule('mediav2Srv', () => ({}), {})
