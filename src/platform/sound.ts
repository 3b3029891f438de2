/** Voice recordings. Only one plays at a time. */

/** Returns the length of a recording in whole seconds, or 0 if it is unknown. */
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

/** Stops the recording that is playing. */
export function stopSound() {
  player.onended = player.onerror = player.onpause = null
  player.pause()
}

/**
 * Plays a recording and stops any other. Returns whether it plays: phones allow no sound before the user's first tap.
 * `ended` also runs if the phone pauses it, such as for a call.
 */
export async function playSound(src: string, ended: () => void): Promise<boolean> {
  stopSound()
  player.src = src
  player.onended = player.onerror = ended
  // The event of the previous recording may arrive when this one already plays.
  player.onpause = () => player.paused && ended()
  try {
    await player.play()
    return true
  } catch {
    return false
  }
}
