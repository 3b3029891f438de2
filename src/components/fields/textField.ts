import type { ComponentOptions } from 'vue'
import { Field as VantField, type FieldProps } from 'vant/es/field'

const vantField = VantField as ComponentOptions<FieldProps>

const lengthOf = (text: unknown) => [...String(text ?? '')].length

/**
 * Vant's field, which templates use as `<van-field>`. Here, `maxlength` only limits what the user types. Vant would also
 * shorten a longer stored text as soon as its form opens.
 */
export const Field: ComponentOptions<FieldProps> = {
  ...vantField,
  setup(props, context) {
    const withRoom = new Proxy(props, {
      get: (own, name: keyof FieldProps) =>
        name === 'maxlength' && own.maxlength !== undefined
          ? Math.max(Number(own.maxlength), lengthOf(own.modelValue))
          : own[name],
    })
    return vantField.setup!(withRoom, context) as unknown
  },
}
