import type { CompilerOptions } from 'vue/compiler-sfc'

type Transform = NonNullable<CompilerOptions['nodeTransforms']>[number]

/** What the compiler of templates calls an attribute and a text. */
const [ATTRIBUTE, TEXT] = [6, 2] as const

const hasType = /^(:|v-bind:)?type\b/
/** `:is="opens ? 'button' : 'div'"`: to a `div` the type says nothing. */
const isDynamic = /^(:|v-bind:)is\b.*'button'/s

/**
 * The browser lets a button without a type send the form around it, and a component can't know whether
 * there is one. Here only `type="submit"` does.
 */
export const quietButtons: Transform = (node) => {
  if (!('tag' in node)) return
  const has = (kind: RegExp) => node.props.some(({ loc }) => kind.test(loc.source))
  if ((node.tag !== 'button' && !has(isDynamic)) || has(hasType)) return
  const { loc } = node
  const value = { type: TEXT, content: 'button', loc }
  node.props.unshift({ type: ATTRIBUTE, name: 'type', nameLoc: loc, value, loc })
}
