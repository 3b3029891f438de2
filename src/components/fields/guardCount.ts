import type { Ref } from 'vue'
import { showToast } from '@/libs/core'

/**
 * Returns a handler for `before-change` of a `NumberStepper`. `obstacle` returns why a greater number isn't allowed: a
 * text, which is shown as a toast, or `true` if the user has already seen the reason. If the refused number was typed,
 * `instead()` replaces it.
 */
export const guardCount =
  (
    count: Ref<number>,
    obstacle: (wanted: number) => string | boolean | undefined,
    instead = () => 0,
  ) =>
  (typed: number | string) => {
    const wanted = Number(typed)
    const reason = wanted > count.value && obstacle(wanted)
    if (!reason) return true
    if (typeof reason === 'string') showToast(reason)
    if (wanted !== count.value + 1) count.value = instead()
    return false
  }
