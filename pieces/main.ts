import { addPage } from '@/shell/pageFiles'
import { routes, type Route } from '@/routes'

/**
 * Starts the app with an additional page, `/pieces/`, that shows the shared components with their variants and states.
 * Each file in `shows/` is a section of it.
 */
const PATH = 'pieces/index'
;(routes as Record<string, Route>)[PATH] = { title: '组件' }
addPage(PATH, () => import('./PiecesPage.vue'))
if (!location.hash) location.hash = `#/${PATH}`
void import('@/main')
