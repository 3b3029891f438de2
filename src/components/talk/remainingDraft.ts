/** What stays in a field whose words have arrived: people type on while they are on their way. */
export const remainingDraft = (typed: string, sent: string): string =>
  typed.startsWith(sent) ? typed.slice(sent.length) : typed
