/*
 * Builds review data from the stars and pictures that exist at the time of the call, so those
 * records must be ready first. Small builders turn a star, an event or a stored picture into a
 * partial sample, and samples() puts these in order. sampleCases() then adds defaults below each
 * sample and sets id, star and time above it. The votes are separate: a table of users and counts
 * is expanded into one ruling per vote, 70 in total.
 */
import {
  EVENT,
  GRANTED,
  OPEN,
  PICTURE,
  PLACE,
  PROFILE,
  REFUSED,
  TAG,
} from '@/areas/star/reviewCase'
import { dateStr } from '@/libs/core/dates'
import { hoursBack } from '../../core/clock'
import { art, idOf, nextId } from '../../core/db'
import type { CaseRuling } from './patrol'
import { pictures, type StoredPicture } from './pictures'
import { starOf } from './stars'
import type { Suggestion } from './suggestions'

/** Sample suggestions about 林夏, and past votes. */

const XIAOMAN = idOf('小满')
/**
 * Positions matter: pictures of the first fan serve as samples, and the second fan is the one who
 * asks about them.
 */
const FANS = [idOf('一只栗子'), idOf('青提'), idOf('阿海')] as const
const LINXIA = 1

/**
 * The optional fields fall back to the defaults in sampleCases(), such as an open status and a
 * refid of 0.
 */
type Sample = Pick<Suggestion, 'reftype' | 'title' | 'odatas' | 'datas'> &
  Partial<Pick<Suggestion, 'refid' | 'concerned' | 'userid' | 'status' | 'tab'>>

/**
 * Both sides are full copies of the star, because a grant applies only the fields in which they
 * differ. With a change of `ostype`, nothing else is touched.
 */
const profile = (title: string, change: object): Sample => {
  const star = starOf(LINXIA)
  return {
    reftype: PROFILE,
    refid: star.id,
    title,
    tab: '编辑明星信息',
    odatas: { ...star },
    datas: { ...star, ...change },
  }
}

const CONCERT = {
  thumb: art('microphone', '660x440'),
  symd: '20260818',
  name: '星河演唱会',
  isfirst: 0,
  address: '上海',
  desc: '巡演第一站，唱了二十六首歌',
}
/**
 * Keeps the concert's day, 20260818, so a sample about another day has to replace `symd`.
 */
const SIGNING = { ...CONCERT, thumb: art('memo', '660x440'), name: '签售会', address: '', desc: '' }

const event = (title: string, change: object, before: object = CONCERT): Sample => ({
  reftype: EVENT,
  title,
  tab: '编辑事件',
  odatas: { ...before },
  datas: { ...before, ...change },
})

/** Pictures that were not posted by the station's head or members, so that these can vote on them. */
const others = (): StoredPicture[] =>
  pictures.list.filter(
    ({ starid, userid }) => starid === LINXIA && [XIAOMAN, FANS[0]].includes(userid),
  )

/**
 * The asking fan, FANS[1], is not one of the two owners that others() selects, so by default
 * nobody asks about their own picture.
 */
const about = ({ id, userid, ads, src, original, quality, marks }: StoredPicture) => ({
  refid: id,
  concerned: [userid],
  userid: FANS[1],
  odatas: { ads, src, original, quality, marks },
})

/**
 * The samples pass optype 1 with a remark to take a picture out of the event, and 2 with the new
 * event in `atopic`.
 */
const place = (title: string, picture: StoredPicture, datas: object): Sample => ({
  ...about(picture),
  reftype: PLACE,
  title,
  tab: '媒体审核',
  datas: { otopic: CONCERT, ...datas },
})

const removal = (picture: StoredPicture, remark: string): Sample => ({
  ...about(picture),
  reftype: PICTURE,
  title: picture.marks || '图片',
  datas: { remark },
})

/**
 * Needs a picture with at least one tag. The whole tag is stored, since endSuggestionsAbout()
 * compares its id to close the request when the tag is deleted.
 */
const untag = (picture: StoredPicture, remark: string): Sample => {
  const [tag] = picture.tags
  return { ...about(picture), reftype: TAG, title: tag!.name, datas: { tag, remark } }
}

function samples(): Sample[] {
  // The cast checks nothing at run time: at least six pictures must match here, and five of them
  // need tags below.
  const [first, second, third, fourth, fifth, sixth] = others() as [
    StoredPicture,
    StoredPicture,
    StoredPicture,
    StoredPicture,
    StoredPicture,
    StoredPicture,
  ]
  const tagged = others().filter(({ tags }) => tags.length)
  // The position sets the age and, unless a sample names its user, the author. Entry 5 is 30 hours
  // old and comes from FANS[2], so inserting an entry shifts those after it.
  return [
    profile('补充职业', { occupation: '歌手,演员,主持人' }),
    event('补充演唱会的城市', { address: '上海 · 梅赛德斯奔驰文化中心' }),
    untag(tagged[0]!, '图里没有灯箱'),
    removal(first, '和别人的图重复了'),
    place('把图片移出事件', second, { optype: 1, remark: '不是演唱会当天拍的' }),
    profile('出道日应为签约的日子', { hisdebut: '2016-06-30' }),
    event('第一次个人演唱会', { isfirst: 1 }),
    removal(third, '图上是另一位艺人'),
    profile('换一张封面', { cover: art('sunflower', '750x420') }),
    place('移至签售会', fourth, { optype: 2, atopic: { ...SIGNING, symd: '' } }),
    untag(tagged[1]!, '标签位置放错了'),
    event('补充签售会的地点', { address: '北京 · 王府井书店' }, SIGNING),
    profile('简介写得更完整', {
      description:
        '歌手、演员。十八岁以一支自弹自唱的视频被大家认识，之后发行三张专辑，参演两部电视剧。'.repeat(
          4,
        ),
    }),
    removal(fifth, '画面太糊了'),
    untag(tagged[2]!, '不是巡演现场'),
    event('日期写错了', { symd: '20260819' }),
    profile('地区应为港台', { ostype: 2 }),
    place('移至另一天的签售会', sixth, { optype: 2, atopic: { ...SIGNING, symd: '20260901' } }),
    untag(tagged[3]!, '和图片无关'),
    profile('生日差了一天', { birthday: '1998-06-22' }),
    // Closed suggestions of 小满.
    {
      ...profile('粉丝昵称加上英文', { alname: '夏至 Solstice' }),
      userid: XIAOMAN,
      status: REFUSED,
    },
    { ...event('补充事件描述', { desc: '返场唱了三首' }), userid: XIAOMAN, status: GRANTED },
    { ...untag(tagged[4]!, '是手绘，不是照片'), userid: XIAOMAN, status: REFUSED },
  ]
}

/** Newest first. */
export const sampleCases = (): Suggestion[] =>
  samples().map((sample, index) => ({
    refid: 0,
    concerned: [],
    userid: FANS[index % FANS.length]!,
    status: OPEN,
    tab: '',
    ...sample,
    id: nextId('suggestion', 701),
    starid: LINXIA,
    stime: dateStr(hoursBack((index + 1) * 5, index), 'Y-m-d h:i'),
  }))

/** Past votes, which only count in the rankings. */
export const sampleRulings = (): CaseRuling[] =>
  (
    [
      [idOf('林夏应援站'), 36],
      [idOf('阿柚'), 21],
      [idOf('北北'), 8],
      [idOf('林夏的小行星'), 5],
    ] as const
  ).flatMap(([userid, count]) =>
    Array.from({ length: count }, (): CaseRuling => ({
      userid,
      taskid: 0,
      starid: LINXIA,
      side: 1,
      weight: 1,
    })),
  )
