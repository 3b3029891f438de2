import { watch } from 'vue'
import { canvasFile, canvasOf } from './canvas'
import { holdFocus } from './focus'
import { addLayer, topPage } from './pages'

export interface PickedFile {
  /** Where the file lies on the phone, until `releaseFile` or the end of the app. */
  path: string
  size: number
  name: string
}

/** Width and height of a picture on the phone. */
export async function pictureSize(path: string): Promise<{ width: number; height: number }> {
  const image = new Image()
  image.src = path
  await image.decode()
  return { width: image.naturalWidth, height: image.naturalHeight }
}

/** The one that asks for files: the browser may forget a new one while the person still chooses. */
const input = document.createElement('input')
input.type = 'file'

/** Lets the person choose files; nobody ever answers when they think better of it. */
function choose(accept: string, many: boolean): Promise<File[]> {
  return new Promise((resolve) => {
    input.accept = accept
    input.multiple = many
    // The same file may be chosen again.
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

/** Lets go of a file that was picked or made: it takes up memory until then. */
export function releaseFile(path: string) {
  if (path.startsWith('blob:')) URL.revokeObjectURL(path)
}

/** One file; `accept` names its kinds like `.xlsx,.csv`. */
export async function chooseFile(accept = ''): Promise<PickedFile> {
  return picked((await choose(accept, false))[0]!)
}

export async function chooseImages(count: number): Promise<PickedFile[]> {
  return (await choose('image/*', count > 1)).slice(0, count).map(picked)
}

/** One video of at most so many seconds. */
export async function chooseVideo(longest: number): Promise<PickedFile> {
  const [file] = await choose('video/*', false)
  const video = picked(file!)
  const fits = await duration(video.path).then(
    (seconds) => seconds <= longest,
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

/** Writes a picture anew as a JPEG of the given quality (0 to 100). */
export async function compressImage(path: string, quality: number): Promise<string> {
  return (await canvasFile(await canvasOf(path), quality)).path
}

/** What somebody looks at lies over everything, until they close it or another page comes to the front. */
function coverPage(close: () => void) {
  const remove = addLayer({ close })
  const stay = watch(topPage, close)
  return () => {
    stay()
    remove()
  }
}

/** Opens the picture viewer on top of everything. */
export async function previewImages(urls: string[], current: number) {
  const { showImagePreview } = await import('vant/es/image-preview')
  await import('vant/es/image-preview/style/index')
  let giveBack = () => {}
  const preview = showImagePreview({
    images: urls,
    // Under what the phone itself says.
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
  giveBack = holdFocus(viewer(), close)
}

const viewer = () => document.querySelector<HTMLElement>('.van-image-preview')!

/** Vant's viewer has neither names nor a stop for keys, and makes its pictures as they come near. */
async function nameViewer() {
  await new Promise(requestAnimationFrame)
  viewer().ariaLabel = '图片预览'
  const end = viewer().querySelector<HTMLElement>('[role=button]')!
  Object.assign(end, { ariaLabel: '关闭', tabIndex: 0 })
  for (const [index, item] of viewer().querySelectorAll('.van-swipe-item').entries()) {
    item.querySelector('img')?.setAttribute('alt', `图片${index + 1}`)
  }
}

/** Plays a video on top of everything, until the person has seen enough. */
export function playVideo(url: string) {
  const player = document.createElement('dialog')
  player.className = 'video-player'
  player.ariaLabel = '视频播放'
  const video = Object.assign(document.createElement('video'), {
    src: url,
    controls: true,
    autoplay: true,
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
  const remove = coverPage(() => player.close())
}
