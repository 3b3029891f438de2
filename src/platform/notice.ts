/**
 * The short texts over a page. Only one stands at a time: a new one takes the place of the last,
 * and of the loading text.
 */
const toast = import('vant/es/toast').then(async (module) => {
  await import('vant/es/toast/style/index')
  return module
})

export async function showText(message: string, { icon = '', mask = false, duration = 2000 } = {}) {
  const { closeToast, showToast } = await toast
  closeToast(true)
  showToast({ message, duration, forbidClick: mask, icon: icon === 'none' ? '' : icon })
}

export async function showLoading(message: string) {
  const { closeToast, showLoadingToast } = await toast
  closeToast(true)
  showLoadingToast({ message, duration: 0, forbidClick: true })
}

export async function hideLoading() {
  const { closeToast } = await toast
  closeToast(true)
}
