/** Checks the fields of a form before it is sent. */

/** The rule that a kind of check takes. */
interface CheckRules {
  /** How many characters without blanks: "m,n", "m," (at least m) or "m" (exactly m). */
  string: string
  /** A whole number that begins with 1 to 9; how many digits follow, written as for `string`. */
  int: string
  /** "min,max" of a decimal number, both included. */
  between: string
  same: unknown
  notsame: unknown
  /** A regular expression that finds something in the value. */
  reg: string
  in: readonly unknown[]
}
type PlainCheck = 'notnull' | 'email' | 'phoneno' | 'date' | 'idcard' | 'zipcode'

/** A check, and the text to show when it fails. */
export type Check = { error: string } & (
  | {
      [Kind in keyof CheckRules]: { checkType: Kind; checkRule: CheckRules[Kind] }
    }[keyof CheckRules]
  | { checkType: PlainCheck; checkRule?: unknown }
)

/** The checks of one field, in their order. */
export interface Rule<Name extends string = string> {
  name: Name
  checks: readonly Check[]
}

/** The check of a field that must not be empty. */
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
  // A number in a form is often a text by the time it is compared.
  same: (value, rule) => value == rule,
  notsame: (value, rule) => value != rule,
  reg: (value, rule) => new RegExp(String(rule)).test(String(value ?? '')),
  in: (value, rule) => (rule as readonly unknown[]).includes(value),
  notnull: (value) =>
    value !== undefined && value !== null && (value as { length?: number }).length !== 0,
  email: matches(/^\w+([-+.']\w+)*@\w+([-.]\w+)*\.\w+([-.]\w+)*$/),
  phoneno: matches(/^\+?\d{7,15}$/),
  date: matches(/^\d{4}-?\d{1,2}-?\d{1,2}/),
  // Of the mainland, Taiwan, Hong Kong and Macau.
  idcard: matches(/^(\d{15}|\d{17}[\dXx]|[A-Z]\d{9}|[A-Z]\d{6}\([\dA]\)|[157]\d{6}\(\d\))$/),
  zipcode: matches(/^\d{6}$/),
}

let lastError = ''

/** The text of the check that ran last: after a failure, what to show. */
export const VError = () => lastError

/** Runs one check on one value. A kind that is not known passes, so that it never blocks a form. */
export function VItem(value: unknown, { checkType, checkRule, error }: Check): boolean {
  lastError = error
  return tests[checkType]?.(value, checkRule) ?? true
}

/** Whether a form passes every check; it ends at the first that fails. */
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
