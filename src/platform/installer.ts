import { providersOf, simulate } from './simulator'

/** Passes a downloaded package to the phone's installer, which asks the user for confirmation. */
export async function installPackage(_file: Blob) {
  if (!(await providersOf('installer')).length) throw new Error('no installer')
  await simulate({ title: '安装应用', text: '安装新版本的 Zelvo' })
}
