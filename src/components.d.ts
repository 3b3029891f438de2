import type * as Vant from 'vant'
import type { FunctionalComponent, SVGAttributes } from 'vue'

/** The components that templates use without an import: those of Vant, and icons. */

type VantComponents = {
  [Name in keyof typeof Vant as `Van${Name}`]: (typeof Vant)[Name]
}

declare module 'vue' {
  interface GlobalComponents extends VantComponents {
    [icon: `IPh${string}`]: FunctionalComponent<SVGAttributes>
  }
  /** What every component hands on to its outermost element. */
  interface ComponentCustomProps {
    role?: string
  }
}
