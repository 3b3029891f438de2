import { defineModule } from './defineModule'

/** Members of a fan station and their permissions. */
export const useTeamerSrv = defineModule('teamerSrv', () => ({}), {})
