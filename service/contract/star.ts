/*
 * Lists the request and response fields for everything around a star: pictures, tags, comments,
 * likes, daily sign-in, tasks, ranks and the user's memberships. `starid` ties these areas
 * together and is part of many requests. Likes and comments are not bound to one kind of content:
 * the request names the kind in `reftype` and the entry in an id. Field lists that several
 * responses share are constants at the top, so that those responses keep the same shape.
 */
import type { Calls } from '.'

/**
 * The inner `list` holds the comments shown along with a picture. `/starv2/medias/detail` does not
 * use this constant: it has no such `list`, but adds `attribute`, `isfocus`, `download`, `user`
 * and `tags`.
 */
export const PICTURE = `
  id starid userid ads src lsize marks stime likes islike comments quality original
  list[id userid user text stime likes islike comments]
`

/**
 * Shared by the list and the detail of comments. `childrens` has neither like counts nor
 * `childrens` of its own, so replies to a reply have to appear in the same flat list.
 */
const COMMENT = `
  id userid user touserid touser text stime likes islike comments
  childrens[id userid user touserid touser text stime]
`

/**
 * `/starv2/mine/join` and `/starv2/mine/stars` both return `stars` with these fields, so the
 * result of joining can be handled like a freshly loaded list.
 */
const MEMBERSHIP = `
  id starid star avatar status signeds lxsigns signsmd signtip llevel lgylevel lzjlevel lcxlevel
  lgyscore lzjscore lcxscore ltscore stime rank amounts cover birthday constellation occupation
`

/**
 * Shared by `mytasks` and `optasks`, which also take the same request fields.
 */
const CASE = 'id starid reftype title tab stime status odatas datas'

/**
 * Shared by the search and the single star. `addstar` spells out what it sends: it has no `status`
 * or `isSelect`, and `weibo` where this list has `weiboid`. A new editable field must be added
 * there as well.
 */
const STAR = `
  id star avatar cover birthday hisdebut alname ostype gender constellation occupation description
  weiboid superlink status isSelect
`

/**
 * The rank calls return `mine` beside `list`, so the user's own rank does not depend on which page
 * was requested. For tags, `addtags` turns a name into a `tagid`, while `settags` attaches tags to
 * a picture and answers with `ids`.
 */
export const star = {
  '/user/userlevel/logs': ['userid starid start limit', 'list[title score lmsg stime ttlscore]'],
  '/user/stats/payReset': ['starid', 'amount'],
  '/starv2/medias/dodelete': ['id remark', ''],
  '/starv2/medias/detail': [
    'id',
    `
      datas{
        id starid userid ads src lsize marks stime likes islike comments quality original attribute
        isfocus download user{userid avatar} tags[id tagid name pos userid]
      }
    `,
  ],
  '/starv2/medias/dolist': [
    'userid? starid topicid? query? tagid? sorts? isSearch? isDetail? isTags? offset limit',
    `list[${PICTURE}]`,
  ],
  '/starv2/medias/domedia': ['starid medias', ''],
  '/starv2/likes/dolike': ['reftype id starid userid', 'stats{islike likes}'],
  '/starv2/tags/addtags': ['starid name', 'tagid'],
  '/starv2/tags/dotags': ['starid query offset limit', 'tags[id name]'],
  '/starv2/tags/deltags': ['mediaid id tagid remark', ''],
  '/starv2/tags/settags': ['mediaid tags', 'ids'],
  '/starv2/comments/docomment': ['starid refid reftype lineid pid text user touser', 'id'],
  '/starv2/comments/dolist': ['starid refid reftype lineid offset limit', `list[${COMMENT}]`],
  '/starv2/comments/dodelete': ['starid id', ''],
  '/starv2/comments/detail': ['starid refid reftype lineid', `datas{${COMMENT}}`],
  '/starv2/index/config': ['', 'tags dicts writer'],
  '/starv2/index/writer': ['star starid nick typepf link thumb', ''],
  '/starv2/index/profile': [
    'userid',
    `
      user{
        nick avatar motto isfocus myfocus focusus stats{userid isvip likes}
        stars[starid star rank ltscore lgylevel lzjlevel lcxlevel lgyscore lzjscore lcxscore stime]
      }
    `,
  ],
  '/starv2/rank/dolist': [
    'starid userid sorts offset limit',
    'list[user score amounts likes juages signeds] mine{rank nsize isopen user}',
  ],
  '/starv2/daily/sgstats': ['starid sym id?', 'list[day symd disabled issign]'],
  '/starv2/daily/sign': ['starid id', 'coins lxsigns'],
  '/starv2/daily/tasks': [
    'starid',
    'dtasks{tasks[taskid name nsize csize wsize coins link] sign[md issign]}',
  ],
  '/starv2/daily/signtip': ['starid id signtip', ''],
  '/starv2/mine/dofriends': ['isfocus touserid', ''],
  '/starv2/mine/myfriends': ['isfocus offset limit', 'list[touserid user{avatar nick motto}]'],
  '/starv2/stats': ['issite', 'each lnums tips'],
  '/starv2/mine/join': ['starids', `stars[${MEMBERSHIP}]`],
  '/starv2/mine/stars': ['', `stars[${MEMBERSHIP}]`],
  '/starv2/mine/openstats': ['starid isopen', ''],
  '/starv2/mine/dofilter': ['starid refid reftype', ''],
  '/starv2/mine/download': ['mediaid', 'link'],
  '/starv2/task/mytasks': ['starids offset limit', `list[${CASE}]`],
  '/starv2/task/optasks': ['starids offset limit', `list[${CASE}]`],
  '/starv2/task/dotasks': ['taskid starid status idx', ''],
  '/starv2/task/ranks': [
    'offset limit',
    'list[userid user juages] mine{user rank juages juagesStat}',
  ],
  '/starv2/index/lstars': ['query offset limit', `stars[${STAR}]`],
  '/starv2/index/star': ['starid', `star{${STAR}}`],
  '/starv2/index/addstar': [
    `
      id star avatar cover alname occupation description weibo superlink birthday hisdebut ostype
      gender constellation
    `,
    '',
  ],
} satisfies Calls
