import { defineModule } from './defineModule'

/** The study quiz. */
export const useSubjectSrv = defineModule('subjectSrv', () => ({}), {})
