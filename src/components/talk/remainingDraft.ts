/** Returns the text that stays in the field after sending. The user may have typed on before the response arrived. */
export const remainingDraft = (typed: string, sent: string): string =>
  typed.startsWith(sent) ? typed.slice(sent.length) : typed
