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
  /** Attributes that every component passes on to its root element. */
  interface ComponentCustomProps {
    role?: string
  }
}
