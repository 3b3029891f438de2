import { defineModule } from './defineModule'

/** Likes. */
export const useLikeSrv = defineModule('likeSrv', () => ({}), {})
