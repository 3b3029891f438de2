/*
 * Builds the questions of the daily quiz through two helpers, one for each type. The list order
 * matters: study.ts numbers questions by position and keeps those numbers with the answers, so
 * inserting or moving one makes kept answers refer to another question.
 */
import { CHOICE, FILL_IN, type Question } from '@/areas/study/quiz'

type Sample = Pick<Question, 'type' | 'subject' | 'answer' | 'remark'> & { options?: string[] }

/**
 * The subject is split around its blanks, and the answers follow the order of the blanks.
 */
const fillIn = (subject: string[], answer: string[], remark: string): Sample => ({
  type: FILL_IN,
  subject,
  answer,
  remark: `<p>${remark}</p>`,
})
/**
 * Answers are zero-based positions in the options, so [0, 2] means A and C. The letters cover four
 * options at most.
 */
const choice = (subject: string, options: string[], answer: number[], remark: string): Sample => ({
  type: CHOICE,
  subject,
  answer,
  remark: `<p>${remark}</p>`,
  options: options.map((option, index) => `${'ABCD'[index]}.${option}`),
})

/** The daily questions. */
export const QUESTIONS = [
  fillIn(['新中国成立于', '[*4*]', '年。'], ['1949'], '新中国成立于1949年。'),
  choice(
    '下面哪两项属于社会主义核心价值观？',
    ['诚信', '攀比', '友善', '从众'],
    [0, 2],
    '核心价值观里，个人层面是爱国、敬业、诚信、友善。',
  ),
  fillIn(
    ['中国共产党的第一次全国代表大会从', '[*2*]', '开到', '[*2*]', '的一条船上。'],
    ['上海', '嘉兴'],
    '中国共产党的第一次全国代表大会从上海开到嘉兴的一条船上。',
  ),
  choice('国歌的词作者是谁？', ['聂耳', '田汉', '冼星海'], [1], '国歌由田汉作词，聂耳作曲。'),
  fillIn(['长征从', '[*4*]', '年开始。'], ['1934'], '长征从1934年开始。'),
  choice('国旗上有几颗星？', ['四颗', '五颗', '六颗'], [1], '国旗上有五颗星，一大四小。'),
  fillIn(['绿水青山就是', '[*4*]', '。'], ['金山银山'], '绿水青山就是金山银山。'),
  choice(
    '追星时，下面哪两件事是对的？',
    ['理性应援', '借钱打榜', '尊重他人', '人身攻击'],
    [0, 2],
    '理性应援，尊重他人，不攀比，不互撕。',
  ),
  fillIn(['每年的', '[*1*]', '月1日是建党纪念日。'], ['7'], '7月1日是建党纪念日。'),
  choice('国徽中间是什么？', ['长城', '天安门', '黄河'], [1], '国徽中间是天安门和五颗星。'),
  fillIn(['五四运动发生在', '[*4*]', '年。'], ['1919'], '五四运动发生在1919年。'),
  choice('青年节在几月几日？', ['5月4日', '6月1日', '10月1日'], [0], '青年节是5月4日。'),
] as const
