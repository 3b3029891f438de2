import { watch } from 'vue'
import { showText } from './notice'
import { topPage } from './pages'
import { leaveFullScreen } from './screen'

/** Rules for all videos: those of pages and popups, and those in articles. */

function pauseVideos(except?: EventTarget | null) {
  for (const video of document.querySelectorAll('video')) if (video !== except) video.pause()
}

/** The browser disables the controls of a video that failed to load. This enables them, so that a tap tries again. */
function resetVideo({ target }: Event) {
  // A video without `src` reports the failure of its last `<source>` there.
  const isSource = target instanceof HTMLSourceElement && !target.nextElementSibling
  const video = isSource ? target.parentElement : target
  // A video with `autoplay` would fail again at once.
  if (!(video instanceof HTMLVideoElement) || video.autoplay) return
  if (!video.paused) void showText('视频没有加载成功')
  const { currentSrc, currentTime } = video
  // Without an address, the video would fail again at once, too.
  if (!currentSrc) return
  video.preload = 'none'
  // Unlike `load()`, this doesn't request the file before the next tap.
  video.src = currentSrc
  video.currentTime = currentTime
}

/**
 * Only one video plays at a time, and none on a hidden page or while the app is in the background. A video that failed
 * to load can be started again.
 */
export function superviseVideos() {
  // Events of videos don't bubble.
  addEventListener('play', ({ target }) => pauseVideos(target), true)
  addEventListener('error', resetVideo, true)
  watch(topPage, () => {
    pauseVideos()
    // Taps on the new page would otherwise end at the full-screen video below it.
    leaveFullScreen()
  })
  document.addEventListener('visibilitychange', () => document.hidden && pauseVideos())
}
