import { windowSize } from '@/platform/screen'

const TITLE_BAR = 44

/** A length as text with "px", as a number of pixels, or in units of which 750 span the window. */
function length(pixels: number, unit: number, asText: boolean, inUnits: boolean) {
  if (inUnits) return pixels / unit
  return asText ? `${pixels}px` : pixels
}

/**
 * A length for a `:style`, in which `24rpx` means the same as in a style sheet. A number counts in these
 * units.
 */
export function cssLength(length: string | number): string {
  const text = typeof length === 'number' ? `${length}rpx` : length
  return text.replace(/(-?[\d.]+)rpx\b/g, 'calc($1 * var(--rpx))')
}

/** The height of the window that is left under the title bar, less what is given. */
export function getNullHeight(minus = 0, minusUnits = 0, asText = true, inUnits = false) {
  const { height, width, statusBar, bottomInset } = windowSize()
  const unit = width / 750
  const free = height - statusBar - TITLE_BAR - bottomInset - minus - minusUnits * unit
  return length(free, unit, asText, inUnits)
}

export function getThisHeight(base = 0, extraUnits = 0, asText = true, inUnits = false) {
  const unit = windowSize().width / 750
  return length(base + extraUnits * unit, unit, asText, inUnits)
}
