import type { Query } from '@/platform/pages'

/** The key of a certificate, as its link has it: as `s`, or without a name. */
export function certificateKey({ s, ...others }: Query): string {
  const [[name = '', value = ''] = []] = Object.entries(others)
  return s ?? (value || name)
}
