/*
 * Runs the bets from stake to payout. A bet is checked, paid for from the wallet and stored with a
 * key made of its sorted star ids. Totals, statistics and histories are computed from the stored
 * bets on each request, so there are no counters to keep in step. When staff announce the winners
 * after closing time, the key of the right stars is saved on the subject, and the bets with an
 * equal key divide the pool.
 */
import {
  poolOf,
  type GuessCount,
  type Guesses,
  type GuessKind,
  type GuessResult,
  type GuessSubject,
  type OwnGuess,
} from '@/areas/starshow/guessRecord'
import type { ShowStar } from '@/areas/starshow/starshowSrv'
import { DAY } from '@/libs/core/dates'
import { area, number, page, refuse, text, type Body } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, idOf, nextId, onAccountDeletion, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sendNotice } from '../user/notices'
import { creditCoins, debitCoins } from '../user/wallet'
import { iconOf, shows, showStar } from './shows'

/**
 * Bets on the winners of talent shows. All coins bet on a subject go into its pool, which is shared by the users who
 * named the right stars.
 */

interface Subject extends Pick<GuessSubject, 'id' | 'coins' | 'nsize' | 'expire'> {
  /**
   * Id of the show whose contestants can be chosen.
   */
  tagid: number
  kind: GuessKind
  title: string
  /** Key of the winning stars, once staff have announced them. */
  right?: string
}

interface Stake {
  subjectid: number
  /** 0 after the account was deleted. The coins stay in the pool. */
  userid: number
  /** Sorted ids of the chosen stars. Equal bets have equal keys. */
  key: string
  /**
   * Number of units bought; each costs the `coins` of the subject.
   */
  shares: number
  stime: number
}

const [OPEN, RIGHT, WRONG] = [0, 1, 2] as const

/** Creates a key that doesn't depend on the order of the stars. */
const keyOf = (starids: readonly number[]) => starids.toSorted((one, other) => one - other).join()
/**
 * Reverses `keyOf`, so the stars come back in order of their ids.
 */
const starsIn = (key: string): ShowStar[] => key.split(',').map((id) => showStar(Number(id)))

/**
 * `days` counts from now until closing. A negative number creates a subject that has already
 * closed, as the third sample does with -3.
 */
const subject = (
  tagid: number,
  kind: GuessKind,
  title: string,
  [coins, nsize, days]: [coins: number, nsize: number, days: number],
  right?: string,
): Subject => ({
  id: nextId('guessSubject', 501),
  tagid,
  kind,
  title,
  coins,
  nsize,
  right,
  expire: seconds() + days * DAY,
})

/** Sample bets. The sample coin ledgers in the user area contain the same amounts. */
const stake = (
  subjectid: number,
  userid: number,
  key: string,
  shares: number,
  days: number,
): Stake => ({ subjectid, userid, key, shares, stime: seconds() - days * DAY })

/**
 * The sample bets refer to subjects by number, from 501 in the order of this list, so reordering
 * the subjects would attach the bets to others.
 */
const guesses = records(() => ({
  subjects: [
    subject(11, 1, '总决赛宿舍', [4, 2, 2]),
    subject(11, 2, '总决赛出道位', [5, 3, 6]),
    subject(12, 2, '第一季出道位', [5, 3, -3], '15,17,22'),
    subject(12, 1, '第二季宿舍', [3, 2, 9]),
  ],
  /** Newest first. */
  stakes: [
    stake(501, idOf('小林同学'), '1,4', 4, 0.2),
    stake(501, idOf('北北'), '2,9', 2, 0.9),
    stake(501, idOf('阿海'), '1,4', 1, 1.5),
    stake(504, idOf('阿柚'), '16,21', 3, 1.8),
    stake(503, idOf('青提'), '15,17,22', 1, 5),
    stake(503, idOf('北北'), '15,16,22', 3, 6.3),
    stake(503, idOf('阿柚'), '15,17,22', 2, 7),
    stake(503, idOf('阿海'), '16,18,24', 2, 8),
  ],
}))

// The bet is kept without its owner, because removing it would shrink the pool for the other users
// and change the statistics.
onAccountDeletion(({ id }) => {
  for (const own of guesses.stakes) if (own.userid === id) own.userid = 0
})

const stakesOn = ({ id }: Subject) => guesses.stakes.filter(({ subjectid }) => subjectid === id)
const showOf = ({ tagid }: Subject) => shows.list.find(({ id }) => id === tagid)!
const nameOf = (about: Subject) => `「${showOf(about).name} ${about.title}」`

const sharesOf = (stakes: readonly Stake[]) => stakes.reduce((sum, { shares }) => sum + shares, 0)
/**
 * For sample subject 501, 4 + 2 + 1 shares at 4 coins make 28.
 */
const stakedOn = (about: Subject) => sharesOf(stakesOn(about)) * about.coins

/**
 * Compares whole keys, so a partly right bet is wrong: with '15,17,22' as the answer, '15,16,22'
 * wins nothing.
 */
function resultOf({ right }: Subject, key: string): GuessResult {
  if (!right) return OPEN
  return key === right ? RIGHT : WRONG
}

const subjectIn = (id: unknown) =>
  guesses.subjects.find((one) => one.id === number(id)) ?? refuse('该竞猜不存在')

/** Returns the key of a bet, or refuses it unless it names the right number of different contestants. */
function keyIn(starids: readonly unknown[], about: Subject): string {
  const ids = new Set(starids.map(number))
  const contestants = showOf(about).starids
  // Both sizes matter when three stars are needed: [1, 1, 2] has the right length but two
  // different stars, and [1, 1, 2, 3] has three different stars but is too long.
  const isGuess = starids.length === about.nsize && ids.size === about.nsize
  if (!isGuess || [...ids].some((id) => !contestants.includes(id))) {
    refuse(`请选择${about.nsize}位不同的参赛明星`)
  }
  return keyOf([...ids])
}

/**
 * All checks come before the debit, and the bet is stored after it. A refused bet therefore costs
 * nothing, and a user without enough coins leaves no bet behind.
 */
function guess(userid: number, { id, nsize, starids }: Body) {
  const about = subjectIn(id)
  if (about.expire < seconds()) refuse('活动已过期')
  const shares = number(nsize)
  // Also rejects fractions such as 1.5 and NaN, which would lead to broken amounts of coins.
  if (!Number.isSafeInteger(shares) || shares < 1) refuse('请设置猜测份数.')
  const key = keyIn(Array.isArray(starids) ? starids : [], about)
  debitCoins(userid, shares * about.coins, `竞猜${nameOf(about)}`)
  // Added at the front because histories and the list of recent bets rely on the newest coming
  // first.
  guesses.stakes.unshift({ subjectid: about.id, userid, key, shares, stime: seconds() })
}

/** Latest subject of each kind, by show. */
function openGuesses(): Guesses {
  const all: Guesses = {}
  for (const about of guesses.subjects) {
    const { id, tagid, kind, coins, nsize, expire } = about
    const data = { id, coins, nsize, expire, ttlcoins: stakedOn(about) }
    // A later subject of the same show and kind overwrites an earlier one, while the spread keeps
    // the other kind. Closed subjects are included.
    all[tagid] = { ...all[tagid], [kind]: { data } }
  }
  return all
}

/** Bets on a subject with their frequency, most frequent first. */
function countsOf(about: Subject): GuessCount[] {
  // Counts bets, not shares: a bet of two shares adds one. On sample subject 503, '15,17,22' has a
  // size of 2 and the two other combinations have 1 each. Equal sizes stay in the order of their
  // newest bets.
  const keys = stakesOn(about).map(({ key }) => key)
  return [...new Set(keys)]
    .map((key) => ({
      status: resultOf(about, key),
      size: keys.filter((other) => other === key).length,
      stars: starsIn(key),
    }))
    .sort((one, other) => other.size - one.size)
}

const historyOf = (userid: number): OwnGuess[] =>
  guesses.stakes
    .filter((own) => own.userid === userid)
    .map(({ subjectid, key, shares, stime }) => {
      const about = subjectIn(subjectid)
      const tag = { icon: iconOf(showOf(about)) }
      return { status: resultOf(about, key), tag, stime, nsize: shares, stars: starsIn(key) }
    })

/**
 * Keeps the order of the show's own list. A blank query matches every contestant.
 */
function contestants({ tagid, query }: Body): ShowStar[] {
  const wanted = text(query).trim()
  const show = shows.list.find(({ id }) => id === number(tagid)) ?? refuse('该选秀不存在')
  return show.starids.map(showStar).filter(({ star }) => star.includes(wanted))
}

area({
  '/activity/guess/subject': () => ({ jclist: openGuesses() }),
  '/activity/guess/barrage': ({ body }) => ({
    list: page(
      stakesOn(subjectIn(body.subjectid)).filter(({ userid }) => userid),
      body,
    ).map(({ userid, shares }) => ({ user: publicProfile(userid), nsize: shares })),
  }),
  '/activity/guess/main': ({ me, body }) => guess(me.id, body),
  '/activity/guess/stars': ({ body }) => ({ list: page(contestants(body), body) }),
  '/activity/guess/title': ({ body }) => {
    const own = guesses.subjects.filter(({ tagid }) => tagid === number(body.tagid))
    const titles = (kind: GuessKind) => ({ list: own.filter((one) => one.kind === kind) })
    return { ctags: { 1: titles(1), 2: titles(2) } }
  },
  '/activity/guess/stats': ({ body }) => ({
    list: page(countsOf(subjectIn(body.subjectid)), body),
  }),
  '/activity/guess/myjoin': ({ me }) => ({ list: historyOf(me.id) }),
})

/* Announcement of the winners by staff. */

function reveal(about: Subject, names: string) {
  // This check ensures that winners are paid only once, as `right` is set before the first credit.
  if (about.right) refuse('该竞猜已揭晓')
  // The exact opposite of the check in `guess`: in the closing second itself bets are still
  // accepted, so no bet can follow an announcement.
  if (about.expire >= seconds()) refuse('该竞猜尚未截止')
  const named = names.split(/[、，,\s]+/).filter(Boolean)
  const stars = showOf(about).starids.map(showStar)
  // If `keyIn` refuses the names, the assignment doesn't happen and staff can try again.
  about.right = keyIn(
    named.map((name) => stars.find(({ star }) => star === name)?.starid),
    about,
  )
  // Bets of deleted accounts are left out here, but their coins still count in the pool below.
  // Without winners, nobody is paid.
  const winners = stakesOn(about).filter(({ userid, key }) => userid && key === about.right)
  const pool = poolOf(stakedOn(about))
  for (const { userid, shares } of winners) {
    // Rounds down so that the payouts never exceed the pool. With 2 and 1 winning shares, a pool
    // of 24 gives 16 and 8; a pool of 25 gives the same, and one coin stays unpaid. A user with
    // several winning bets is credited for each.
    const coins = Math.floor((pool * shares) / sharesOf(winners))
    creditCoins(userid, coins, `猜中${nameOf(about)}`)
    const link = '/pages/activity/guess/order?s=1'
    sendNotice(userid, '猜中了', `您猜中了${nameOf(about)}，瓜分到${coins}个Kiv币`, link)
  }
}

addDesk('guesses', {
  title: '选秀竞猜',
  form: { id: '竞猜编号', stars: '猜中的明星，以顿号隔开' },
  rows: () =>
    guesses.subjects.map((about) => {
      const { id, nsize, right, expire } = about
      const isOver = expire < seconds() ? '待揭晓' : '竞猜中'
      // Announced winners take precedence over the label for the time, which tells subjects
      // awaiting an announcement from those still open.
      const state = right
        ? starsIn(right)
            .map(({ star }) => star)
            .join('、')
        : isOver
      const text = `${id} · ${nameOf(about)} · ${nsize}位明星 · 累计${stakedOn(about)}Kiv币 · ${state}`
      return { id, text }
    }),
  actions: { 揭晓: ({ id, stars = '' }) => reveal(subjectIn(id), stars) },
})
