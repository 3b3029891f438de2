import type { CompilerOptions } from 'vue/compiler-sfc'

type Transform = NonNullable<CompilerOptions['nodeTransforms']>[number]

/** Node types of attributes and texts in Vue's template compiler. */
const [ATTRIBUTE, TEXT] = [6, 2] as const

const hasType = /^(:|v-bind:)?type\b/
/** Matches `:is="opens ? 'button' : 'div'"`. On a `div`, the type has no effect. */
const isDynamic = /^(:|v-bind:)is\b.*'button'/s

/**
 * Adds `type="button"` to buttons without a type. Browsers let such a button submit the form around it, and a component
 * can't know whether there is one.
 */
export const quietButtons: Transform = (node) => {
  if (!('tag' in node)) return
  const has = (kind: RegExp) => node.props.some(({ loc }) => kind.test(loc.source))
  if ((node.tag !== 'button' && !has(isDynamic)) || has(hasType)) return
  const { loc } = node
  const value = { type: TEXT, content: 'button', loc }
  node.props.unshift({ type: ATTRIBUTE, name: 'type', nameLoc: loc, value, loc })
}
