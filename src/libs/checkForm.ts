import { markField, unmarkFields } from '@/platform/fields'
import { showText } from '@/platform/notice'
import { VCheck, VError, type Rule } from './validator'

/** What holds up a form: the name of a field, and what its person reads. */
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

/** Shows what is missing, and marks the field that has this `name` and brings it in sight. */
export function showMissing({ name, error }: Missing) {
  void showText(error, { seen: markField(name) })
}

/** Whether a form passes its checks. When not, the person is told which one fails. */
export function checkForm<Form extends object>(
  form: Form,
  rules: readonly Rule<NoInfer<keyof Form & string>>[],
): boolean {
  const missing = findMissing(form, rules)
  if (missing) showMissing(missing)
  else unmarkFields()
  return !missing
}
