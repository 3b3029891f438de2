/** Converts a length for use in `:style`, so that `24rpx` works as in a style sheet. A plain number is in rpx. */
export function cssLength(length: string | number): string {
  const text = typeof length === 'number' ? `${length}rpx` : length
  return text.replace(/(-?[\d.]+)rpx\b/g, 'calc($1 * var(--rpx))')
}
