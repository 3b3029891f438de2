import { showToast } from './core'
import { VCheck, VError, type Rule } from './validator'

/** Whether a form passes its checks; when not, the person reads why. */
export function checkForm<Form extends object>(
  form: Form,
  rules: readonly Rule<NoInfer<keyof Form & string>>[],
): boolean {
  const passes = VCheck(form, rules)
  if (!passes) showToast(VError())
  return passes
}
