import { defineModule } from './defineModule'

/** Comments on pictures. */
export const useCommentSrv = defineModule('commentSrv', () => ({}), {})
