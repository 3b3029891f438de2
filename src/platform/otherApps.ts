import { providersOf, simulate } from './simulator'

const NAMES = { qq: 'QQ' }

/** Opens another app by a link in its own scheme. Returns whether the phone has the app. */
export async function openApp(app: keyof typeof NAMES, link: string): Promise<boolean> {
  if (!(await providersOf('apps')).includes(app)) return false
  return (await simulate({ title: `打开 ${NAMES[app]}`, text: link })) !== 'failed'
}
