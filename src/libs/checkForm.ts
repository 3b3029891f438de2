import { markField } from '@/platform/fields'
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

/** Name of the pictures in a form that the service doesn't have yet. */
export const UNSENT = 'unsent'

/**
 * Returns whether all pictures in the form have been uploaded. After a failed upload they are still shown, but they would
 * be missing in what is sent.
 */
export function checkPictures(): boolean {
  const seen = markField(UNSENT)
  if (seen === undefined) return true
  void showText('还有图片没有上传,请重新上传或删除', { seen })
  return false
}

/** Returns whether a form and its pictures are complete. Shows the first check that fails. */
export function checkForm<Form extends object>(
  form: Form,
  rules: readonly Rule<NoInfer<keyof Form & string>>[],
): boolean {
  const missing = findMissing(form, rules)
  if (!missing) return checkPictures()
  showMissing(missing)
  return false
}
