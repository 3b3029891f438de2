import { openWebpage } from '@/libs/core'
import { currentPageNavigation } from '@/platform/pages'
import { useConfigSrv } from './configSrv'

/** Opens a help or rule page of the service. Loads the links first if they are missing. */
export async function openHelp(name: string, title?: string) {
  const { inFront } = currentPageNavigation()
  const configSrv = useConfigSrv()
  if (!configSrv.hclinks[name]) await configSrv.loadConfig()
  if (inFront()) openWebpage(configSrv.hclinks[name], title)
}
