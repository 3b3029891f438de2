import type { Ref } from 'vue'
import { showToast } from '@/libs/core'

/**
 * Returns a handler for `before-change` of a `NumberStepper`. `obstacle` returns the reason why a greater number isn't
 * allowed, which is shown, or `true` if it has shown one itself. A refused number that was typed is replaced by
 * `instead()`.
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
