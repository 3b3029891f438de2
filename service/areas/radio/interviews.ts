/*
 * Builds the scripts of all interviews once, when the module loads. The script helper gives each
 * interview its own range of step ids, and options and jumps refer to steps by those ids. Two
 * interviews are written out with branches and media, and the rest share a short template filled
 * from a table.
 */
import { CLIP, QUESTION, RECORDING, type Option, type Step } from '@/areas/radio/script'
import type { Topic } from '@/areas/radio/broadcastSrv'
import { art } from '../../core/db'
import { clipAt, tuneAt } from '../../core/sampleMedia'

/** Scripts of the interviews. */

type SentStep = Omit<Step, 'options' | 'comments'> & { options?: string }

/**
 * Differs from Topic in that the star is only an id and the options of a step are a JSON string,
 * as they are sent.
 */
export interface Interview extends Omit<Topic, 'dialogue' | 'star'> {
  ostype: 1 | 2
  starid: number
  dialogue: SentStep[]
}

const TEXT = 2

/**
 * Step ids are the topic times 100 plus the place, so step 5 of topic 1 is 105. Ids stay unique as
 * long as a script has fewer than 100 steps.
 */
function script(topic: number) {
  const idOf = (place: number) => topic * 100 + place
  const option = (text: string, to: number): Option => ({ text, srcid: idOf(to) })
  // The extra fields are spread last, so isstar: 0 replaces the default for lines that the host
  // speaks.
  const step = (place: number, ostype: number, subject: string, more: Partial<SentStep> = {}) => ({
    id: idOf(place),
    ostype,
    subject,
    isstar: 1,
    ...more,
  })
  return { option, step, idOf }
}

const HOST = { nick: '小Kiv', avatar: art('studio-microphone') }

/**
 * The subject of a RECORDING step is a key of resource, so the two must match. The first two
 * answers point to step 105 and the third to 107.
 */
function chat(): Interview {
  const { step, option } = script(1)
  return {
    id: 1,
    ostype: 1,
    starid: 1,
    title: '林夏：夏天还没有结束',
    user: HOST,
    ads: art('sun-with-face', '1050x590'),
    resource: { hello: tuneAt('hello', 6), song: tuneAt('summer', 9) },
    dialogue: [
      step(1, TEXT, '大家好，我是林夏。'),
      step(2, RECORDING, 'hello'),
      step(3, TEXT, '巡演刚结束，最想做什么？', { isstar: 0 }),
      step(4, QUESTION, '你们猜？', {
        options: JSON.stringify([option('睡到中午', 5), option('去海边', 5), option('写新歌', 7)]),
      }),
      step(5, TEXT, '被你猜中啦，先休息几天。'),
      step(6, TEXT, '我可以作证，她睡了整整一天。', {
        starid: 3,
        star: { star: '沈星禾', avatar: art('glowing-star') },
      }),
      step(7, RECORDING, 'song'),
      step(8, TEXT, '这是新歌的一小段，下次见！', { isend: 1 }),
    ],
  }
}

function film(): Interview {
  const { step, option, idOf } = script(2)
  return {
    id: 2,
    ostype: 2,
    starid: 3,
    title: '沈星禾的一天',
    user: HOST,
    ads: art('glowing-star', '1050x590'),
    resource: { morning: clipAt('sunrise', 4), stage: clipAt('microphone', 4) },
    dialogue: [
      step(1, CLIP, 'morning'),
      step(2, QUESTION, '练舞还是练歌？', {
        options: JSON.stringify([option('练舞', 3), option('练歌', 4)]),
      }),
      step(3, TEXT, '三个小时以后，地板都是汗。', { nextid: idOf(5) }),
      step(4, TEXT, '高音终于上去了。'),
      step(5, CLIP, 'stage'),
      step(6, TEXT, '谢谢你陪我过完这一天。', { isend: 1 }),
    ],
  }
}

/**
 * Each row has the title, the emoji for the picture and the starid, in the order that talk
 * destructures.
 */
const TALKS = [
  ['周屿：海岛来信', 'desert-island', 2],
  ['江野谈新戏', 'deciduous-tree', 4],
  ['许知意的书单', 'tulip', 5],
  ['温初雪：第一次登台', 'snowflake', 7],
  ['秦枫和他的老吉他', 'guitar', 8],
  ['叶樱的练习室', 'cherry-blossom', 9],
  ['苏荷：慢慢来', 'lotus', 10],
  ['郎野的摇滚课', 'wolf', 11],
  ['胡小狸话筒之外', 'fox', 12],
  ['陆鸣溪答粉丝问', 'deer', 13],
  ['程海豚配音间', 'dolphin', 14],
] as const

function talk(id: number, [title, emoji, starid]: (typeof TALKS)[number]): Interview {
  const { step } = script(id)
  return {
    id,
    ostype: 1,
    starid,
    title,
    user: HOST,
    resource: {},
    ads: art(emoji, '1050x590'),
    dialogue: [
      step(1, TEXT, '最近在忙什么？', { isstar: 0 }),
      step(2, TEXT, '在准备下一次和大家见面。'),
      step(3, TEXT, '有什么想对粉丝说的？', { isstar: 0 }),
      step(4, TEXT, '照顾好自己，我们慢慢来。', { isend: 1 }),
    ],
  }
}

/**
 * Ids 1 and 2 belong to the first two interviews, so the table starts at 3 and its eleven rows end
 * at 13.
 */
export const INTERVIEWS = [chat(), film(), ...TALKS.map((sample, index) => talk(index + 3, sample))]
