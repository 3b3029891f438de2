import { APIPATH } from '@/libs/config'
import { ask, call, parseAttachments, parseRows, submit, succeeded } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Option, Step } from './script'

/** An interview in a list. */
export interface TopicRow {
  id: number
  /** 1 for a chat, 2 for a video. */
  ostype: 1 | 2
  ads: string
  title: string
}

export interface Topic {
  id: number
  title: string
  ads: string
  star: { star: string; avatar: string }
  /** The interviewer. */
  user: { nick: string; avatar: string }
  dialogue: Step[]
  /** Paths of recordings and clips, by their names. */
  resource: Record<string, string>
}

export interface TopicReply {
  /** Some services don't send the id of a new reply. */
  id?: number
  text: string
  user: { nick: string; avatar: string; userid: number }
}

type SentTopic = Omit<Topic, 'dialogue'> & {
  dialogue: (Omit<Step, 'options'> & { options?: string })[]
}

export interface NewReply {
  isanonymous: 0 | 1
  text: string
  user: TopicReply['user']
  dialogueid: number
  topicid: number
}

/** Maximum number of replies that float across a step. */
const REPLIES = 30

/** Interviews with stars. Each is a script that the user follows step by step. */
export const useBroadcastSrv = defineModule(
  'broadcastSrv',
  () => ({ list: [] as TopicRow[] }),
  {
    doList(args: PagingArgs) {
      return this.loadRows('list', APIPATH.topic_list, { limit: 10, ...args })
    },

    async doDetail(args: { id: number }): Promise<Topic | undefined> {
      const topic = (await call<{ datas: SentTopic }>(APIPATH.topic_detail, args))?.datas
      if (!topic?.dialogue?.length) return undefined
      const dialogue = topic.dialogue
        .filter(Boolean)
        .map((step) => ({ ...step, options: parseRows<Option>(step.options) }))
      const { star = { star: '', avatar: '' }, user = { nick: '', avatar: '' } } = topic
      return { ...topic, star, user, dialogue, resource: topic.resource ?? {} }
    },

    /** Returns `undefined` if the replies can't be loaded. */
    async doReplys(args: {
      dialogueid: number
      topicid: number
    }): Promise<TopicReply[] | undefined> {
      const body = { ...args, offset: 0, limit: REPLIES }
      const reply = await ask<{ list: (Omit<TopicReply, 'user'> & { user?: string })[] }>(
        APIPATH.topic_replys,
        body,
      )
      if (!succeeded(reply)) return undefined
      return (reply.list ?? []).filter(Boolean).map((row) => ({
        ...row,
        user: { nick: '', avatar: '', userid: 0, ...parseAttachments(row.user) },
      }))
    },

    /** Publishes a reply to a step, and returns it. */
    async doPushReplys(said: NewReply): Promise<TopicReply | undefined> {
      const touser = { avatar: '', nick: '', userid: 0 }
      const body = { ...said, refid: 0, lineid: 0, pid: 0, touser }
      const reply = await submit<{ tagid?: number }>(APIPATH.topic_reply, body)
      return reply && { id: reply.tagid, text: said.text, user: said.user }
    },
  },
  { shared: 'all' },
)
