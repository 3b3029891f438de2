import type { Paging } from '@/state/defineModule'
import type { Store } from './store'

/**
 * Loads the first lists of the shop, the funding projects and the market: most people open them soon. Who
 * was quicker than the launch has found something there by now, and keeps it.
 */
export function prefetch({ resSrv, idolsSrv, mkSrv }: Store) {
  const isOpen = ({ loading, loaded }: Paging) => loading || loaded
  void resSrv.loadIndex()
  if (!isOpen(idolsSrv.paging('list'))) void idolsSrv.loadList({ offset: 0, limit: 20 })
  if (!isOpen(mkSrv.paging('list'))) void mkSrv.loadList({ offset: 0, limit: 20, categoryid: 0 })
}
