/*
 * Pairs the request and response fields for topics told as dialogues. `detail` delivers the
 * dialogue with its `nextid` links, and `replys` and `doreply` name both the topic and one
 * dialogue by id.
 */
import type { Calls } from '.'

export const radio = {
  '/activity/topic': ['offset limit', 'list[id ostype ads title]'],
  '/activity/topic/detail': [
    'id',
    `
      datas{
        id title ads star{star avatar} user{nick avatar} resource
        dialogue[id ostype subject options isstar starid star nextid isend comments]
      }
    `,
  ],
  '/activity/topic/replys': ['dialogueid topicid offset limit', 'list'],
  '/activity/topic/doreply': [
    'isanonymous text refid lineid pid user touser dialogueid topicid',
    'tagid',
  ],
} satisfies Calls
