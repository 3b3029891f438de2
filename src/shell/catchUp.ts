import { imClient } from '@/areas/chat/imClient'
import { useImSrv } from '@/areas/chat/imSrv'
import { useIdolsSrv } from '@/areas/funding/idolsSrv'
import { ALL_GOODS, useMkSrv } from '@/areas/market/mkSrv'
import { resumePayments } from '@/areas/payment/resumePayments'
import { useResSrv } from '@/areas/resource/resSrv'
import { useSkillSrv } from '@/areas/skill/skillSrv'
import { reloadRows } from '@/components/lists/reloadRows'
import { getToken, shadowSAPI } from '@/libs/core'
import { bootStrap } from '@/libs/versions'
import { isConnected } from '@/platform/device'
import { emit } from '@/platform/events'
import { useConfigSrv } from '@/state/configSrv'
import type { Paging } from '@/state/defineModule'
import { useUserSrv } from '@/state/userSrv'

let reported = false

/**
 * Reports the start of the app to the service, once. The response may announce a new version, which the pages then
 * show.
 */
async function reportStart() {
  if (reported) return
  reported = true
  await shadowSAPI()
  reported = !!(await bootStrap())
  emit('onAppLaunchChk')
}

/** Loads the configuration if it is missing. */
export function loadConfiguration() {
  const configSrv = useConfigSrv()
  if (!configSrv.indexdatas) void configSrv.loadIndex()
  if (!configSrv.stars) void configSrv.loadConfig()
}

/** Loads the first page of the shop, the projects and the market, which most users open soon. */
function loadFirstLists() {
  const [resSrv, idolsSrv, mkSrv] = [useResSrv(), useIdolsSrv(), useMkSrv()]
  const isMissing = ({ loading, loaded }: Paging) => !loading && !loaded
  if (isMissing(resSrv.paging('index'))) void resSrv.loadIndex()
  if (isMissing(idolsSrv.paging('list'))) void idolsSrv.loadList({ limit: 20 })
  if (isMissing(mkSrv.paging('list'))) void mkSrv.loadList({ ...ALL_GOODS, limit: 20 })
}

/**
 * Loads the user's data, which may have changed while the app was in the background. If a request fails, no error page
 * may cover what the user is doing.
 */
function loadOwn() {
  const userSrv = useUserSrv()
  if (!isConnected()) imClient.drop()
  else if (!imClient.socks || imClient.isSilent()) void imClient.init()
  // Pending payments belong to a user, so the user is loaded first.
  void userSrv.loadUser({ handlesFailure: !!userSrv.mine.id }).then(resumePayments)
  void useSkillSrv().loadServiceDetail(undefined, { handlesFailure: true })
  // The inbox may be open, and must keep its length.
  const imSrv = useImSrv()
  void reloadRows(imSrv.listOf('users', imSrv.loadUser), {})
}

/**
 * Loads everything that is missing: all data at launch, and later what could not be loaded before. The requests don't
 * wait for each other, so a slow one delays no other.
 */
export function catchUp() {
  void reportStart()
  loadConfiguration()
  loadFirstLists()
  if (getToken()) loadOwn()
}
