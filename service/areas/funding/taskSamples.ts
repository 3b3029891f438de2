import { PASSED, WAITING, type Claim } from '@/areas/funding/claimRecord'
import { ONLINE, TASK } from '@/areas/funding/projectRecord'
import { art, db, nextId } from '../../core/db'
import { at, cover, newProject } from './samples'

/** A sample task with the claims of some fans. */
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
  const claims = [4, 5, 6].map((member, index): Claim => ({
    id: nextId('claim'),
    yyaid: project.id,
    userid: db.users[member]!.id,
    nsize: 5 - index * 2,
    remark: '',
    thumbs: [art('trophy')],
    video: [],
    stime: at(-3) + index * 9000,
    status: index < 2 ? PASSED : WAITING,
    reason: '',
  }))
  return { project, claims }
}
