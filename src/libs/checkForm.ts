import { markField } from '@/platform/fields'
import { showText } from '@/platform/notice'
import { VCheck, VError, type Rule } from './validator'

/**
 * Whether a form passes its checks. When not, the person reads why, and the field that has the `name` of
 * the rule is marked and in sight.
 */
export function checkForm<Form extends object>(
  form: Form,
  rules: readonly Rule<NoInfer<keyof Form & string>>[],
): boolean {
  const failed = rules.find((rule) => !VCheck(form, [rule]))
  if (!failed) return true
  void showText(VError(), { seen: markField(failed.name) })
  return false
}
