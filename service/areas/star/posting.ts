import sharp from 'sharp'
import type { PostingQuota } from '@/areas/star/minev2Srv'
import { LARGE, MOST } from '@/areas/star/posting'
import { readCameraTags } from '@/libs/cameraTags'
import { dateStr } from '@/libs/core/dates'
import { area, number, refuse, rowsOf, text, typedText, type Body } from '../../core/area'
import { seconds } from '../../core/clock'
import { db, idOf, nextId, records } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { copyOf, unreadable } from '../../core/pictureCopy'
import { creditCoins } from '../user/wallet'
import { countDailyTask } from '../daily/dailyTasks'
import { pictures, type StoredPicture } from './pictures'
import { joinedBy } from './stars'
import { readTags } from './tags'
import { isWriter } from './writers'

/** Posting of pictures: the daily limit, and the copies that other users see. */

const OWN_WORK_COINS = 5
/** Widths of the copies for the feed and for the picture's own page. */
const [CARD, SCREEN] = [540, 1080]

const today = () => dateStr(seconds())

const posted = records(() => ({
  /** Number of pictures per user and day, including deleted ones. */
  days: new Map<string, number>([[`${idOf('林夏应援站')}/${today()}`, 28]]),
}))

function quotaOf(userid: number): Required<PostingQuota> {
  const most = isWriter(userid) ? 60 : 30
  const lnums = Math.max(most - (posted.days.get(`${userid}/${today()}`) ?? 0), 0)
  const tips = lnums
    ? `每天最多发布${most}张图片，今天还可以发布${lnums}张哟`
    : `今天的${most}张图片已发布完，明天再来哟`
  return { each: MOST, lnums, tips }
}

async function readPicture(
  sent: Body,
  userid: number,
  starid: number,
  place: number,
): Promise<StoredPicture> {
  const file = text(sent.src)
  const { type = '', bytes } = db.files.get(file) ?? {}
  if (!bytes || !type.startsWith('image/')) refuse('请选择要上传的图片哟!')
  const { autoOrient: lsize } = await sharp(bytes).metadata().catch(unreadable)
  const camera = await readCameraTags(bytes)
  return {
    id: nextId('picture', 6001),
    starid,
    userid,
    file,
    lsize,
    attribute: { ...camera },
    ads: await copyOf(bytes, CARD),
    src: await copyOf(bytes, SCREEN),
    marks: typedText(sent.marks, 500, `第${place}张图片的备注`),
    stime: seconds(),
    issquare: number(sent.issquare) ? 1 : 0,
    quality: camera && bytes.length > LARGE ? 1 : 0,
    original: isWriter(userid) && number(sent.original) ? 1 : 0,
    tags: readTags(sent.tags, userid, { starid, lsize }),
  }
}

onCorrectedForm({ '/starv2/medias/domedia': unchangeable })

area({
  '/starv2/stats': ({ me }) => quotaOf(me.id),

  /** Creates a separate post for each picture. The first one is on top. */
  '/starv2/medias/domedia': async ({ me, body }) => {
    const starid = number(body.starid)
    if (!joinedBy(me.id).some((star) => star.starid === starid)) refuse('请先添加明星')
    const sent = rowsOf(body.medias)
    if (!sent.length) refuse('请选择要上传的图片哟!')
    if (sent.length > MOST) refuse(`单次最多允许上传${MOST}张图片.`)
    const made = await Promise.all(
      sent.map((picture, index) => readPicture(picture, me.id, starid, index + 1)),
    )
    // Check the limit only now: another request of the user may have finished in the meantime.
    const { lnums, tips } = quotaOf(me.id)
    if (made.length > lnums) refuse(tips)

    const day = `${me.id}/${today()}`
    posted.days.set(day, (posted.days.get(day) ?? 0) + made.length)
    pictures.list.unshift(...made)
    for (const { original } of made) {
      countDailyTask(me.id, 'picture')
      if (original) creditCoins(me.id, OWN_WORK_COINS, '发布原创作品')
    }
  },
})
