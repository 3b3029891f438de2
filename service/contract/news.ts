/*
 * Pairs the request and response fields for reading articles and for writing, listing and liking
 * the comments on them.
 */
import type { Calls } from '.'

/**
 * In the response of `/news/post/detail`, `data` names both the record and a field inside it.
 */
export const news = {
  '/news/post/dolist': ['offset limit', 'list[id title thumb summary addtime]'],
  '/news/post/detail': [
    'postid',
    'data{id title addtime data reads comments sharetext thumb likes islike}',
  ],
  '/news/comment/main': ['data title pid postid', ''],
  '/news/comment/dolist': [
    'postid offset limit',
    'list[id data likes islike addtime user{userid nick avatar}]',
  ],
  '/news/comment/dolike': ['index postid commentid', 'stats{likes isize}'],
} satisfies Calls
