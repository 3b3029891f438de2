/*
 * Lists the request and response fields for the guessing game around stars and for the statistics
 * of stars and albums. In the game, `title` and `stars` offer the choices for a `tagid`, `main`
 * submits the chosen `starids`, and `stats` and `myjoin` report the entries. The `/activity/stars`
 * calls then break the scores of a star down by level, period and site.
 */
import type { Calls } from '.'

/**
 * `ctags` in `/activity/guess/title` is a record with the keys 1 and 2, not a list, so its two
 * groups are read by key.
 */
export const starshow = {
  '/activity/guess/subject': ['', 'jclist'],
  '/activity/guess/barrage': ['subjectid', 'list[nsize user{nick}]'],
  '/activity/guess/main': ['tagid nsize id starids', ''],
  '/activity/guess/stars': ['tagid query offset limit', 'list[starid star avatar]'],
  '/activity/guess/title': ['tagid', 'ctags{1{list[id title]} 2{list[id title]}}'],
  '/activity/guess/stats': ['subjectid offset limit', 'list[status size stars[avatar star]]'],
  '/activity/guess/myjoin': ['subject', 'list[status tag{icon} stime nsize stars[avatar star]]'],
  '/activity/stars': ['', 'tags[id icon gicon stars[starid avatar star]]'],
  '/activity/stars/detail': [
    'starid',
    'star{starid star avatar level glevel hlevel flevel gscore hscore fscore nearby tag attchs}',
  ],
  '/activity/stars/groupby': [
    'lvtype offset limit',
    'lstars[starid avatar star glevel hlevel flevel]',
  ],
  '/activity/stars/stats': ['starid lptype limit', 'list[name value]'],
  '/activity/stars/sites': ['starid', 'list[userid avatar name]'],
  '/activity/stars/monthly': ['starid ostype lptype level limit', 'list stats'],
  '/activity/stars/rank': ['lptype offset limit', 'list[starid avatar star gscore hscore fscore]'],
  '/activity/zhuanji': [
    'ostype offset limit',
    'list[artistid artist{avatar name author} nsize ssize] tips',
  ],
  '/activity/zhuanji/stats': ['ostype artistid', 'artist{avatar name author sales sites}'],
} satisfies Calls
