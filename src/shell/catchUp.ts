import { imClient } from '@/areas/chat/imClient'
import { useImSrv } from '@/areas/chat/imSrv'
import { useIdolsSrv } from '@/areas/funding/idolsSrv'
import { useMkSrv } from '@/areas/market/mkSrv'
import { useResSrv } from '@/areas/resource/resSrv'
import { useSkillSrv } from '@/areas/skill/skillSrv'
import { getToken, shadowSAPI } from '@/libs/core'
import { bootStrap } from '@/libs/versions'
import { isConnected } from '@/platform/device'
import { emit } from '@/platform/events'
import { useConfigSrv } from '@/state/configSrv'
import type { Paging } from '@/state/defineModule'
import { useUserSrv } from '@/state/userSrv'

let reported = false

/** Tells the service of this start, once, and the pages what it says of newer versions. */
async function reportStart() {
  if (reported) return
  reported = true
  await shadowSAPI()
  reported = !!(await bootStrap())
  emit('onAppLaunchChk')
}

function loadConfiguration() {
  const configSrv = useConfigSrv()
  if (!configSrv.indexdatas) void configSrv.loadIndex()
  if (!configSrv.stars) void configSrv.loadConfig()
}

/** The first lists of the shop, the funding projects and the market: most people open them soon. */
function loadFirstLists() {
  const [resSrv, idolsSrv, mkSrv] = [useResSrv(), useIdolsSrv(), useMkSrv()]
  const isMissing = ({ loading, loaded }: Paging) => !loading && !loaded
  if (isMissing(resSrv.paging('index'))) void resSrv.loadIndex()
  if (isMissing(idolsSrv.paging('list'))) void idolsSrv.loadList({ limit: 20 })
  if (isMissing(mkSrv.paging('list'))) void mkSrv.loadList({ limit: 20, categoryid: 0 })
}

/**
 * What is the user's own may have changed while the app was away. Nobody waits for it: when the line breaks
 * again, no page that tells so covers what the person does.
 */
function loadOwn() {
  const userSrv = useUserSrv()
  if (!isConnected()) imClient.drop()
  else if (!imClient.socks) void imClient.init()
  void userSrv.loadUser({ handlesFailure: !!userSrv.mine.id })
  void useSkillSrv().loadServiceDetail(undefined, { handlesFailure: true })
  void useImSrv().loadUser({ limit: 20 })
}

/**
 * Loads whatever the app lacks. At the launch that is everything, later what did not come then. Nothing in
 * it waits for anything else: a part that hangs keeps back no other.
 */
export function catchUp() {
  void reportStart()
  loadConfiguration()
  loadFirstLists()
  if (getToken()) loadOwn()
}
