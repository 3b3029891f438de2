import { addPage } from '@/shell/pageFiles'
import { routes, type Route } from '@/routes'

/**
 * The app with one more page: `/pieces/` shows the shared pieces with their variants and states. A file
 * in `shows/` is a section of it.
 */
const PATH = 'pieces/index'
;(routes as Record<string, Route>)[PATH] = { title: '组件' }
addPage(PATH, () => import('./PiecesPage.vue'))
if (!location.hash) location.hash = `#/${PATH}`
void import('@/main')
