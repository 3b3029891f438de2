/*
 * Lists the fields of the chat's HTTP calls, and below them those of the packets pushed over the
 * socket. `/config/websocks` returns what a client needs to connect, and the other calls cover
 * conversations, history and muting.
 */
import type { Calls } from '.'

/**
 * The fields of `wsinc` must match what `service/chat.ts` returns for that path. History has two
 * forms: `immsgs` sends `touserid` and its rows name the writer `userid`, while `chmsgs` has no
 * `touserid` and its rows say `fromid`.
 */
export const chat = {
  '/config/websocks': ['chnid', 'wsinc{uri vkey exp userid chnid user}'],
  '/skill/webim/touser': ['userid', 'touser{nick avatar ename}'],
  '/skill/webim/users': [
    'offset limit',
    `
      list[
        touserid reftype refid unreads touser{nick avatar ename}
        target{id title ads suserid idstr price amount} lstmsg{stime msg text}
      ]
    `,
  ],
  '/skill/webim/immsgs': [
    'minid oreftype orefid touserid offset limit',
    'list[id userid msg stime]',
  ],
  '/skill/webim/setim': ['touserid lstmsg qmsgs reftype refid', ''],
  '/skill/webim/setmsgs': ['qmsgs reftype refid', ''],
  '/skill/webim/chmsgs': [
    'minid oreftype orefid offset limit',
    'list[id stime fromid oreftype orefid msg]',
  ],
  '/skill/webim/stats': ['chlid', 'stats{size user[userid avatar]}'],
  '/skill/webim/idols': ['id', 'datas{starid star}'],
  '/skill/webim/isnospeak': ['starid', 'expire'],
  '/skill/webim/nospeak': ['userid starid nday', ''],
} satisfies Calls

/** Fields of the messages that the chat server pushes, by `apcode`. */
export const PUSHED = {
  254: 'orefid oreftype msg stime',
  255: 'fromid orefid oreftype msg',
}
