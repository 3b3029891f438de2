/** Hides the middle third of a text. For an account, the visible end is one character shorter. */
export function maskText(text?: string | null, account = false): string {
  if (!text) return ''
  const third = Math.ceil(text.length / 3)
  return text.slice(0, third) + '*'.repeat(third) + text.slice(2 * third + (account ? 1 : 0))
}

/** Writes 13800000001 as 138****0001. */
export function maskPhone(phone: string): string {
  return `${phone.slice(0, 3)}****${phone.slice(-4)}`
}
