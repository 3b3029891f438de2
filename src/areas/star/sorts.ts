/** Sort orders of a feed. The service identifies them by index. */
export const SORTS = ['最新', '最热', '关注'] as const
