import { markField, unmarkFields } from '@/platform/fields'
import { showText } from '@/platform/notice'
import { VCheck, VError, type Rule } from './validator'

/** Failed check of a form: the name of the field and the message to show. */
export interface Missing {
  name: string
  error: string
}

export function findMissing<Form extends object>(
  form: Form,
  rules: readonly Rule<NoInfer<keyof Form & string>>[],
): Missing | undefined {
  const failed = rules.find((rule) => !VCheck(form, [rule]))
  return failed && { name: failed.name, error: VError() }
}

/** Shows the message, marks the field with this `name` and scrolls to it. */
export function showMissing({ name, error }: Missing) {
  void showText(error, { seen: markField(name) })
}

/** Returns whether a form passes its checks. Shows the first one that fails. */
export function checkForm<Form extends object>(
  form: Form,
  rules: readonly Rule<NoInfer<keyof Form & string>>[],
): boolean {
  const missing = findMissing(form, rules)
  if (missing) showMissing(missing)
  else unmarkFields()
  return !missing
}
