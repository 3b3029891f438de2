/*
 * Serves the quiz questions, records right answers and ranks the stars' groups by them. A
 * submission adds one row to the kept answers for each newly solved question, and both the ranking
 * and the number of people shown with a question are counted from those rows on request. No totals
 * are stored, so deleting an account also takes its points away from the group.
 */
import { answerText, type Question } from '@/areas/study/quiz'
import type { StudyGroup } from '@/areas/study/subjectSrv'
import { dateStr, DAY } from '@/libs/core/dates'
import { area, number, page, text, type Body } from '../../core/area'
import { seconds } from '../../core/clock'
import { idOf, onAccountDeletion, records } from '../../core/db'
import { findStar, joinedBy } from '../star/stars'
import { QUESTIONS } from './questions'

/** A daily quiz. Fans collect points for the group of their star. */

interface Studied {
  userid: number
  question: number
  /** 0 for users without a star. */
  starid: number
  day: string
}

/** Group of the users without a star. */
const EVERYBODY = '群众'

function sampleAnswers(): Studied[] {
  const fans = [
    [idOf('小满'), 1],
    [idOf('林夏应援站'), 1],
    [idOf('一只栗子'), 2],
    [idOf('阿柚'), 1],
    [idOf('青提'), 3],
    [idOf('阿海'), 0],
  ] as const
  // Covers the 40 days before today, never today itself, so samples don't block a submission made
  // today. One day back, the first fan has 5 % 9 = 5 answers and the second 8. The remainder stays
  // below 9, within the 12 questions.
  return Array.from({ length: 40 }, (_, days) => days + 1).flatMap((days) =>
    fans.flatMap(([userid, starid], fan) =>
      Array.from({ length: (days * 5 + fan * 3) % 9 }, (_, question) => ({
        userid,
        starid,
        question: question + 1,
        day: dateStr(seconds() - days * DAY),
      })),
    ),
  )
}

const kept = records(() => ({ answers: sampleAnswers() }))

const series = QUESTIONS.map((question, index) => ({ ...question, id: index + 1 }))

/**
 * The set counts each user once, even if they solved the question on several days.
 */
const asked = (question: (typeof series)[number]) => ({
  ...question,
  original: question.id % 4 ? undefined : '林夏应援站',
  stats: new Set(
    kept.answers.filter((row) => row.question === question.id).map(({ userid }) => userid),
  ).size,
})

function groups(): StudyGroup[] {
  const month = dateStr(seconds(), 'Y-m')
  const found = new Map<number, StudyGroup>()
  for (const { starid, day } of kept.answers) {
    const star = findStar(starid)
    const group = found.get(starid) ?? {
      star: star?.star ?? EVERYBODY,
      avatar: star?.avatar ?? '',
      istats: 0,
      stats: 0,
    }
    group.stats++
    // Relies on the day text starting with year and month.
    if (day.startsWith(month)) group.istats++
    found.set(starid, group)
  }
  return [...found.values()].sort(
    (one, other) => other.istats - one.istats || other.stats - one.stats,
  )
}

onAccountDeletion(({ id }) => {
  kept.answers = kept.answers.filter(({ userid }) => userid !== id)
})

area({
  /** Returns the questions after the one that was answered last. */
  '/subject': ({ body }) => {
    // With minid 5, questions 6 to 12 are left and the total is 7, whatever the page size.
    const left = series.filter(({ id }) => id > number(body.minid))
    return { list: page(left, body).map(asked), total: left.length }
  },

  /** Counts only correct answers, and each question once a day. */
  '/subject/submit': ({ me, body }) => {
    const day = dateStr(seconds())
    // Points go only to a star the user has joined. Otherwise they count for the group with number
    // 0.
    const joined = joinedBy(me.id).some(({ starid }) => starid === number(body.starid))
    const sent = (body.questionids ?? {}) as Body
    for (const question of series) {
      const isRight = text(sent[question.id]) === answerText(question as unknown as Question)
      // The star is not compared, so sending the same answer for another star on the same day adds
      // nothing.
      const isKnown = kept.answers.some(
        (row) => row.userid === me.id && row.day === day && row.question === question.id,
      )
      if (!isRight || isKnown) continue
      const starid = joined ? number(body.starid) : 0
      kept.answers.push({ userid: me.id, question: question.id, starid, day })
    }
  },

  '/subject/djstats': ({ body }) => ({ list: page(groups(), body) }),
})
