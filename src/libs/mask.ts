/**
 * Hides the middle third of a text; missing counts as empty. An account's tail starts one letter
 * later, so it comes out a letter shorter.
 */
export function maskText(text?: string | null, account = false): string {
  if (!text) return ''
  const third = Math.ceil(text.length / 3)
  return text.slice(0, third) + '*'.repeat(third) + text.slice(2 * third + (account ? 1 : 0))
}

/** 13800000001 as 138****0001. */
export function maskPhone(phone: string): string {
  return `${phone.slice(0, 3)}****${phone.slice(-4)}`
}
