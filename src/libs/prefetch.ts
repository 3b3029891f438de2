import type { Store } from '@/state'

/** Loads the first lists of the shop, the funding projects and the market: most people open them soon. */
export function prefetch({ resSrv, idolsSrv, mkSrv }: Store) {
  void resSrv.loadIndex()
  void idolsSrv.loadList({ offset: 0, limit: 20 })
  void mkSrv.loadList({ offset: 0, limit: 20, categoryid: 0 })
}
