import { openWebpage } from '@/libs/core'
import { fromHere } from '@/platform/pages'
import { useConfigSrv } from './configSrv'

/** Opens one of the service's own pages of help and rules, also where their links are still to come. */
export async function openHelp(name: string, title?: string) {
  const { inFront } = fromHere()
  const configSrv = useConfigSrv()
  if (!configSrv.hclinks[name]) await configSrv.loadConfig()
  if (inFront()) openWebpage(configSrv.hclinks[name], title)
}
