import type { Ref } from 'vue'
import { showToast } from '@/libs/core'

/**
 * For `before-change` of a `NumberStepper`: lets a greater number into the field, or says why not; an
 * `obstacle` that has said so itself is `true`. A refused one that was typed leaves `instead` behind.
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
