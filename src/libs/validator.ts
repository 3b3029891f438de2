/** Checks the fields of a form before it is sent. */

/** Type of `checkRule` for each kind of check. */
interface CheckRules {
  /** Number of characters without blanks: "m,n", "m," (at least m) or "m" (exactly m). */
  string: string
  /** A whole number that starts with 1 to 9. The rule is the number of further digits, written as for `string`. */
  int: string
  /** "min,max" of a decimal number, both inclusive. */
  between: string
  same: unknown
  notsame: unknown
  /** A regular expression that matches a part of the value. */
  reg: string
  in: readonly unknown[]
}
type PlainCheck = 'notnull' | 'email' | 'phoneno' | 'date' | 'idcard' | 'zipcode'

/** A check and its error message. */
export type Check = { error: string } & (
  | {
      [Kind in keyof CheckRules]: { checkType: Kind; checkRule: CheckRules[Kind] }
    }[keyof CheckRules]
  | { checkType: PlainCheck; checkRule?: unknown }
)

/** Checks of one field, in order. */
export interface Rule<Name extends string = string> {
  name: Name
  checks: readonly Check[]
}

/** Returns the rule for a required field. */
export const given = <Name extends string>(name: Name, error: string): Rule<Name> => ({
  name,
  checks: [{ checkType: 'notnull', error }],
})

const matches = (pattern: RegExp) => (value: unknown) => pattern.test(String(value ?? ''))

const tests: Record<string, (value: unknown, rule: unknown) => boolean> = {
  string: (value, rule) => new RegExp(`^.{${rule}}$`).test(String(value ?? '').replace(/\s/g, '')),
  int: (value, rule) => new RegExp(`^-?[1-9]\\d{${rule}}$`).test(String(value ?? '')),
  between(value, rule) {
    const [min, max] = String(rule).split(',').map(Number)
    const isDecimal = /^-?\d+\.?\d*$/.test(String(value ?? ''))
    return isDecimal && Number(value) >= min! && Number(value) <= max!
  },
  // Loose comparison: numbers in a form are often texts.
  same: (value, rule) => value == rule,
  notsame: (value, rule) => value != rule,
  reg: (value, rule) => new RegExp(String(rule)).test(String(value ?? '')),
  in: (value, rule) => (rule as readonly unknown[]).includes(value),
  notnull: (value) =>
    value !== undefined && value !== null && (value as { length?: number }).length !== 0,
  email: matches(/^\w+([-+.']\w+)*@\w+([-.]\w+)*\.\w+([-.]\w+)*$/),
  phoneno: matches(/^\+?\d{7,15}$/),
  date: matches(/^\d{4}-?\d{1,2}-?\d{1,2}/),
  // ID cards of mainland China, Taiwan, Hong Kong and Macau.
  idcard: matches(/^(\d{15}|\d{17}[\dXx]|[A-Z]\d{9}|[A-Z]\d{6}\([\dA]\)|[157]\d{6}\(\d\))$/),
  zipcode: matches(/^\d{6}$/),
}

let lastError = ''

/** Returns the error message of the last check. Use it only after a failure. */
export const VError = () => lastError

/** Checks one value. An unknown kind of check passes, so that it never blocks a form. */
export function VItem(value: unknown, { checkType, checkRule, error }: Check): boolean {
  lastError = error
  return tests[checkType]?.(value, checkRule) ?? true
}

/** Returns whether a form passes all checks. Stops at the first failure. */
export function VCheck<Form extends object>(
  form: Form,
  rules: readonly Rule<NoInfer<keyof Form & string>>[],
): boolean {
  return rules.every(({ name, checks }) => {
    if (name && checks) return checks.every((check) => VItem(form[name], check))
    lastError = 'request validator arguments error'
    return false
  })
}
