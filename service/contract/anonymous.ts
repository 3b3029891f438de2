/*
 * Lists the fields for anonymous posts and the replies to them, with the fields of a post written
 * once in `POST`.
 */
import type { Calls } from '.'

/**
 * Used for the rows of `dolist` and for the single post of `detail`, so a change here reaches
 * both.
 */
const POST = 'id userid user title text thumbs addtime likes islike comments'

/**
 * `satisfies` also makes each pair a tuple; without it the pairs would be inferred as `string[]`
 * and wouldn't fit `contract`.
 */
export const anonymous = {
  '/starv2/anonymous/rnduser': ['', 'users'],
  '/starv2/anonymous/setuser': ['id nick avatar', ''],
  '/starv2/anonymous/dolist': ['sorts? offset limit', `list[${POST}]`],
  '/starv2/anonymous/detail': ['id', `datas{${POST}}`],
  '/starv2/anonymous/dopost': ['user isanonymous title text thumbs', ''],
  '/starv2/anonymous/dodelete': ['id', ''],
  '/starv2/reply/dolist': ['refid index offset limit', 'list[id user touser text stime] likes'],
  '/starv2/reply/docomment': ['isanonymous text refid lineid touserid pid user touser', 'id'],
  '/starv2/reply/dolike': ['index? id touserid user', 'stats{islike likes}'],
} satisfies Calls
