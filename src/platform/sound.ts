/** Recordings: how long they are, and one of them at a time. */

/** The length of a recording in whole seconds; 0 when it can't be told. */
export function soundSeconds(src: string): Promise<number> {
  return new Promise((tell) => {
    const sound = new Audio()
    sound.preload = 'metadata'
    sound.onloadedmetadata = () =>
      tell(Number.isFinite(sound.duration) ? Math.round(sound.duration) : 0)
    sound.onerror = () => tell(0)
    sound.src = src
  })
}

const player = new Audio()

/** Falls silent, whatever plays. */
export function stopSound() {
  player.onended = null
  player.pause()
}

/** Plays a recording in the place of any other. Gives whether it does: phones stay silent until somebody taps. */
export async function playSound(src: string, ended: () => void): Promise<boolean> {
  stopSound()
  player.src = src
  player.onended = ended
  try {
    await player.play()
    return true
  } catch {
    return false
  }
}
