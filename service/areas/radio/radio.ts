/*
 * Serves the interviews and keeps the comments that fans leave on their steps. The scripts are
 * fixed, while comments live in a resettable record and refer to a step by its id alone, which
 * works because step ids are unique across interviews. Comment counts and author profiles are
 * worked out for each request, so they follow new comments and deleted accounts.
 */
import { DAY } from '@/libs/core/dates'
import { area, number, page, refuse, typedText } from '../../core/area'
import { now, seconds } from '../../core/clock'
import { idOf, nextId, onAccountDeletion, records } from '../../core/db'
import { personasOf, seenAs, speakerOf, type Speaker } from '../anonymous/personas'
import { addToHome } from '../home/homeData'
import { starOf } from '../star/stars'
import { INTERVIEWS } from './interviews'

/** Interviews with stars. Fans can comment on each step. */

interface Reply {
  id: number
  /** Id of the step. */
  step: number
  /**
   * Holds the real userid next to the persona, so that a comment made under a persona can still be
   * traced to its account.
   */
  by: Speaker
  text: string
}

const WORDS = [
  '声音好好听',
  '哈哈哈哈',
  '想去现场',
  '她真的好可爱',
  '已循环',
  '等新歌！',
  '这段可以听一百遍',
  '主持人问得真好',
  '下班路上的陪伴',
  '原来那首歌是这么来的',
  '听到一半笑出声',
  '什么时候再来呀',
  '最后那句话记下来了',
]
const FANS = ['小满', '一只栗子', '林夏应援站', '阿柚', '北北', '青提'].map(idOf)

/**
 * All sample comments belong to step 101, the first of interview 1. Every third one has persona 0;
 * index 4, for example, gets the fifth persona of the fifth fan, so each fan needs at least five.
 */
const kept = records(() => ({
  /** Newest first. */
  replies: Array.from({ length: 45 }, (_, index): Reply => {
    const userid = FANS[index % FANS.length]!
    const persona = index % 3 ? personasOf({ id: userid })[index % 5]!.id : 0
    const by = { userid, persona }
    return { id: nextId('topicReply', 901), step: 101, by, text: WORDS[index % WORDS.length]! }
  }),
}))

const repliesTo = (step: number) => kept.replies.filter((row) => row.step === step)

const interviewOf = (id: unknown) =>
  INTERVIEWS.find((row) => row.id === number(id)) ?? refuse('该专访不存在')

/**
 * Must have the same unit as seconds(): index 2 on the home page is dated two weeks before the
 * last Monday.
 */
const WEEK = 7 * DAY

/** Interviews are published on Mondays. */
const lastMonday = () => seconds() - ((new Date(now()).getDay() + 6) % 7) * DAY

/** The five latest interviews, one per week. */
addToHome(() => ({
  starInterviewData: INTERVIEWS.slice(0, 5).map(({ id, ostype, ads, title }, index) => ({
    id,
    ostype,
    ads,
    title,
    periods: INTERVIEWS.length - index,
    addtime: lastMonday() - index * WEEK,
  })),
}))

// Matching by userid also removes the comments that the user wrote under a persona.
onAccountDeletion(({ id }) => {
  kept.replies = kept.replies.filter(({ by }) => by.userid !== id)
})

area({
  '/activity/topic': ({ body }) => ({
    list: page(INTERVIEWS, body).map(({ id, ostype, ads, title }) => ({ id, ostype, ads, title })),
  }),

  '/activity/topic/detail': ({ body }) => {
    // The numeric starid is left out of the answer, which carries the star's name and avatar
    // instead.
    const { starid, ...interview } = interviewOf(body.id)
    const { star, avatar } = starOf(starid)
    return {
      datas: {
        ...interview,
        star: { star, avatar },
        dialogue: interview.dialogue.map((step) => ({
          ...step,
          comments: repliesTo(step.id).length,
        })),
      },
    }
  },

  '/activity/topic/replys': ({ body, user }) => ({
    list: page(repliesTo(number(body.dialogueid)), body).map(({ id, by, text }) => ({
      id,
      text,
      user: JSON.stringify(seenAs(by, user?.id)),
    })),
  }),

  '/activity/topic/doreply': ({ me, body }) => {
    // Looking only in the given interview refuses a step id that belongs to another one.
    const step = interviewOf(body.topicid).dialogue.find(({ id }) => id === number(body.dialogueid))
    if (!step) refuse('该专访不存在')
    const words = typedText(body.text, 1000)
    if (!words) refuse('请输入要回复的内容')
    const id = nextId('topicReply', 901)
    // Added at the front, because pages are cut from the list as it stands, newest first.
    kept.replies.unshift({ id, step: step.id, by: speakerOf(me, body), text: words })
    return { tagid: id }
  },
})
