import { ONLINE, TASK } from '@/areas/funding/projectRecord'
import { FAILED, PASSED, WAITING } from '@/areas/station/claimRecord'
import { HOUR } from '@/libs/core/dates'
import { art, db, nextId } from '../../core/db'
import type { StoredClaim } from './projects'
import { at, cover, newProject } from './samples'

/** Sample claims. `user` is the index of a sample user. */
const CLAIMS: [user: number, nsize: number, says: string, pictures: string[]][] = [
  [4, 3, '今天的三票都投啦', ['trophy', 'musical-notes', 'bar-chart']],
  [1, 2, '早晚各一次，票数在截图右上角', ['mobile-phone', 'trophy']],
  [9, 1, '', ['bar-chart']],
  [6, 5, '周末把这几天的一起交了', ['calendar', 'trophy', 'musical-notes', 'bar-chart', 'crown']],
  [8, 3, '换了新账号，昵称没变', ['identification-card', 'trophy']],
]

const NUMBER = 25

/**
 * The newest claims are pending, and so is the oldest one, which was overlooked. Every fourth of the others was
 * refused.
 */
const stateAt = (index: number) =>
  index < 6 || index === NUMBER - 1 ? WAITING : index % 4 === 3 ? FAILED : PASSED
const REASONS = ['截图看不到票数，请重新提交', '这一天的任务已经提交过了']

/** Returns a sample task with claims. */
export function sampleTasks() {
  const project = newProject({
    ostype: TASK,
    status: ONLINE,
    title: '新歌《盛夏》每日打投',
    ads: cover('musical-notes'),
    desc: '每天在音乐榜为《盛夏》投满三票，截图要看得到票数，录屏要看得到账号。',
    attachs: { thumbs: [art('trophy', '750x500')], isimage: 1, isvideo: 1 },
    start: at(-4),
    expire: at(10),
    ishidden: 1,
    coinprice: 2,
    joinlimit: 200,
  })
  const claims = Array.from({ length: NUMBER }, (_, index): StoredClaim => {
    const [user, nsize, remark, pictures] = CLAIMS[index % CLAIMS.length]!
    const status = stateAt(index)
    return {
      id: nextId('claim'),
      yyaid: project.id,
      userid: db.users[user]!.id,
      nsize,
      status,
      stime: at(0) - (index * 3 + 1) * HOUR,
      remark: status === FAILED ? REASONS[index % REASONS.length]! : '',
      attchs: { remark, thumbs: pictures.map((picture) => art(picture)), video: [] },
    }
  })
  return { project, claims }
}
