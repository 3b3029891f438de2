import { defineModule } from './defineModule'

/** Tasks of the patrol review. */
export const useTaskSrv = defineModule('taskSrv', () => ({}), {})
