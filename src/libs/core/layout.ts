/**
 * A length for a `:style`, in which `24rpx` means the same as in a style sheet. A number counts in these
 * units.
 */
export function cssLength(length: string | number): string {
  const text = typeof length === 'number' ? `${length}rpx` : length
  return text.replace(/(-?[\d.]+)rpx\b/g, 'calc($1 * var(--rpx))')
}
