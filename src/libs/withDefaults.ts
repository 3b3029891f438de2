type Defaults<Sent, Name extends keyof Sent> = { [Key in Name]-?: NonNullable<Sent[Key]> }

/** Adds the defaults of missing fields to a record from the service. An empty text counts as missing. */
export function withDefaults<Sent extends object, Name extends keyof Sent>(
  sent: Sent | undefined,
  defaults: Defaults<Sent, Name>,
): Sent & Defaults<Sent, Name> {
  const isMissing = (value: unknown) => value === undefined || value === null || value === ''
  const missing = Object.entries(defaults).filter(([name]) => isMissing(sent?.[name as Name]))
  return { ...sent, ...Object.fromEntries(missing) } as Sent & Defaults<Sent, Name>
}
