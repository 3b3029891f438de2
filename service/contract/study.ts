/*
 * Pairs the request and response fields for fetching quiz questions, submitting question ids and
 * reading statistics.
 */
import type { Calls } from '.'

export const study = {
  '/subject': [
    'starid minid offset limit',
    'list[id type subject options answer remark original stats] total',
  ],
  '/subject/djstats': ['offset limit', 'list'],
  '/subject/submit': ['starid questionids', ''],
} satisfies Calls
