import { defineModule } from './defineModule'

/** Battles between teams among the funding projects. */
export const usePkgroupSrv = defineModule('pkgroupSrv', () => ({}), {})
