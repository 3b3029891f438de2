import { watch, type Ref } from 'vue'
import { composing } from '@/platform/fields'

/**
 * Removes a text from its field after it has been sent. The user may have typed on before the response arrived. While
 * the keyboard is composing the next word, the field must not change, because pinyin would remain letters.
 */
export function removeSent(text: Ref<string>, sent: string) {
  const remove = () => {
    if (text.value.startsWith(sent)) text.value = text.value.slice(sent.length)
  }
  if (composing.value) watch(composing, remove, { once: true })
  else remove()
}
