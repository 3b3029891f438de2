import { phoneOffers, simulate } from './simulator'

const NAMES = { qq: 'QQ' }

/** Opens another app of the phone by a link of its own kind; tells whether the phone has it. */
export async function openApp(app: keyof typeof NAMES, link: string): Promise<boolean> {
  if (!(await phoneOffers('apps')).includes(app)) return false
  return (await simulate({ title: `打开 ${NAMES[app]}`, text: link })) !== 'failed'
}
