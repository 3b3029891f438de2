/**
 * The short texts over a page. Only one stands at a time: a new one takes the place of the last,
 * and of the loading text.
 */
async function load() {
  const module = await import('vant/es/toast')
  await import('vant/es/toast/style/index')
  return module
}

let toast: ReturnType<typeof load> | undefined

/** Fetches what the texts are made of: they must show also when the network has gone. */
export const prepareTexts = () => (toast ??= load())

export async function showText(message: string, { icon = '', mask = false, duration = 2000 } = {}) {
  const { closeToast, showToast } = await prepareTexts()
  closeToast(true)
  showToast({ message, duration, forbidClick: mask, icon: icon === 'none' ? '' : icon })
}

export async function showLoading(message: string) {
  const { closeToast, showLoadingToast } = await prepareTexts()
  closeToast(true)
  showLoadingToast({ message, duration: 0, forbidClick: true })
}

export async function hideLoading() {
  const { closeToast } = await prepareTexts()
  closeToast(true)
}
