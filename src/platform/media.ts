import { watch } from 'vue'
import { canvasFile, canvasOf } from './canvas'
import { trapFocus } from './focus'
import { addLayer, topPage } from './pages'

export interface PickedFile {
  /** Local path of the file. It is valid until `releaseFile` or until the app is closed. */
  path: string
  size: number
  name: string
}

/** Returns the width and height of a local picture. Throws if the phone can't show the file as one. */
export function pictureSize(path: string): Promise<{ width: number; height: number }> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve({ width: image.naturalWidth, height: image.naturalHeight })
    image.onerror = () => reject(new Error('picture cannot be read'))
    image.src = path
  })
}

/** Shared file input. The browser may discard a new one while the user is still choosing. */
const input = document.createElement('input')
input.type = 'file'

/** Lets the user choose files. If they cancel, the promise stays pending. */
function choose(accept: string, many: boolean): Promise<File[]> {
  return new Promise((resolve) => {
    input.accept = accept
    input.multiple = many
    // Without this, choosing the same file again triggers no event.
    input.value = ''
    input.onchange = () => {
      if (input.files?.length) resolve([...input.files])
    }
    input.click()
  })
}

const picked = (file: File): PickedFile => ({
  path: URL.createObjectURL(file),
  size: file.size,
  name: file.name,
})

/** Frees the memory of a picked or created file. */
export function releaseFile(path: string) {
  if (path.startsWith('blob:')) URL.revokeObjectURL(path)
}

/** Lets the user choose one file. `accept` lists its types, such as `.xlsx,.csv`. */
export async function chooseFile(accept = ''): Promise<PickedFile> {
  return picked((await choose(accept, false))[0]!)
}

export async function chooseImages(count: number): Promise<PickedFile[]> {
  return (await choose('image/*', count > 1)).slice(0, count).map(picked)
}

/** Lets the user choose one video. `longest` is its maximum length in seconds. */
export async function chooseVideo(longest: number): Promise<PickedFile> {
  const [file] = await choose('video/*', false)
  const video = picked(file!)
  const fits = await duration(video.path).then(
    // Phones show 60.9 seconds as one minute, too.
    (seconds) => Math.floor(seconds) <= longest,
    () => false,
  )
  if (fits) return video
  releaseFile(video.path)
  throw new Error('video is too long, or cannot be read')
}

function duration(path: string): Promise<number> {
  return new Promise((resolve, reject) => {
    const video = document.createElement('video')
    video.preload = 'metadata'
    video.onloadedmetadata = () => resolve(video.duration)
    video.onerror = () => reject(new Error('video cannot be read'))
    video.src = path
  })
}

/** Saves a picture as a JPEG. The quality is 0 to 100. */
export async function compressImage(path: string, quality: number): Promise<string> {
  return (await canvasFile(await canvasOf(path), quality)).path
}

/** Adds a layer over the whole app, until the user closes it or another page comes to the front. */
function coverPage(close: () => void) {
  const remove = addLayer({ close })
  const stay = watch(topPage, close)
  return () => {
    stay()
    remove()
  }
}

/** The latest call of `previewImages`. */
let latest: object

/** Opens the picture viewer on top of everything. */
export async function previewImages(urls: string[], current: number) {
  const call = (latest = {})
  const page = topPage.value
  const { showImagePreview } = await import('vant/es/image-preview')
  await import('vant/es/image-preview/style/index')
  // While the viewer was loading, the user has tapped again or left the page.
  if (call !== latest || page !== topPage.value) return
  let giveBack = () => {}
  const preview = showImagePreview({
    images: urls,
    // Simulated phone sheets have to appear above the viewer.
    teleport: '#app',
    startPosition: current,
    closeable: true,
    closeOnPopstate: false,
    onChange: nameViewer,
    onClose() {
      remove()
      giveBack()
    },
  })!
  const close = () => preview.close()
  const remove = coverPage(close)
  await nameViewer()
  giveBack = trapFocus(viewer(), close)
}

const viewer = () => document.querySelector<HTMLElement>('.van-image-preview')!

/**
 * Adds the missing labels and keyboard access to Vant's viewer. The viewer creates each picture only when it is about
 * to appear, so this runs after every change.
 */
async function nameViewer() {
  await new Promise(requestAnimationFrame)
  viewer().ariaLabel = '图片预览'
  const end = viewer().querySelector<HTMLElement>('[role=button]')!
  Object.assign(end, { ariaLabel: '关闭', tabIndex: 0 })
  for (const [index, item] of viewer().querySelectorAll('.van-swipe-item').entries()) {
    item.querySelector('img')?.setAttribute('alt', `图片${index + 1}`)
  }
}

/** Plays a video on top of everything, until the user closes it. */
export function playVideo(url: string) {
  const player = document.createElement('dialog')
  player.className = 'video-player'
  player.ariaLabel = '视频播放'
  const video = Object.assign(document.createElement('video'), {
    src: url,
    controls: true,
    playsInline: true,
  })
  const end = Object.assign(document.createElement('button'), { textContent: '关闭' })
  end.onclick = () => player.close()
  player.append(video, end)
  player.onclose = () => {
    video.pause()
    player.remove()
    remove()
  }
  document.body.append(player)
  player.showModal()
  // With `autoplay`, a video that fails to load couldn't be started again.
  void video.play().catch(() => undefined)
  const remove = coverPage(() => player.close())
}
