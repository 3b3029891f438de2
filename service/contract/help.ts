/*
 * Lists the fields for help articles and for the disputes that users open, answer and close.
 */
import type { Calls } from '.'

/**
 * An event's key changes its name: `dolist` and `detail` return it as `id`, but the calls that act
 * on an event send `eventid`. The same goes for a category, returned as `id` and sent as
 * `categoryid`. `score` goes along with only some `dostatus` requests.
 */
export const help = {
  '/hcenter/category': ['', 'categorys[id name]'],
  '/hcenter/articles': ['keyword categoryid offset', 'articles[id title link]'],
  '/hcenter/detail': ['id', 'article{id title data link}'],
  '/hcenter/event/dolist': ['offset', 'list[id title data attchs status addtime isview]'],
  '/hcenter/event/detail': [
    'eventid',
    `
      event{
        id sn title data attchs video status isclose isreject isclient userid refuserid refid
        reftype addtime score step refunds
      }
    `,
  ],
  '/hcenter/event/replys': [
    'eventid offset',
    'list[addtime data attchs video userid user{nick avatar anoyous}]',
  ],
  '/hcenter/event/publish': ['orderid attchs video title data categoryid', ''],
  '/hcenter/event/doreply': ['eventid data attchs video', ''],
  '/hcenter/event/dostatus': ['eventid isclose score?', ''],
  '/hcenter/event/reject': ['eventid data', ''],
  '/hcenter/event/notify': ['eventid', ''],
} satisfies Calls
