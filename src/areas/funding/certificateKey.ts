import type { Query } from '@/platform/pages'

/**
 * Returns the key of a certificate from the query of its link. It is the value of `s`, or a parameter without a name.
 */
export function certificateKey({ s, ...others }: Query): string {
  const [[name = '', value = ''] = []] = Object.entries(others)
  return s ?? (value || name)
}
