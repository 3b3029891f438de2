const UNITS = [
  [100_000_000, '亿'],
  [10_000, '万'],
] as const

/** Shortens a number for display: 875.5, 9999, 1.23万, 15亿. It has at most two decimals. */
export function shortNumber(value?: number | null): string {
  const number = Number(value) || 0
  const [size, name] = UNITS.find(([size]) => number >= size) ?? [1, '']
  return Math.round((number / size) * 100) / 100 + name
}
