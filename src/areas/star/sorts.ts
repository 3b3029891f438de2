/** The orders of a feed, as the service numbers them. */
export const SORTS = ['最新', '最热', '关注'] as const
