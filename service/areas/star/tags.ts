import type { Tag } from '@/areas/star/tagsSrv'
import { TAG } from '@/areas/star/reviewCase'
import { area, number, page, refuse, rowsOf, text, typedText, type Body } from '../../core/area'
import { nextId, records } from '../../core/db'
import { pictureOf, pictures, type StoredPicture, type StoredTag } from './pictures'
import { newTag } from './samplePictures'
import { starOf } from './stars'
import { endSuggestionsAbout, onGranted, suggest } from './suggestions'

/** Tags of the stars, and their positions on pictures. */

type StarTag = Tag & { starid: number }

const LONGEST = 20
const WIDTH = 750

/** Each tag with the ids of its stars. */
const SAMPLES: readonly (readonly [name: string, ...starids: number[]])[] = [
  ['生日灯箱', 1, 3],
  ['巡演现场', 1, 3],
  ['手绘', 1, 2, 3, 4, 5],
  ['壁纸', 1, 2, 3, 5],
  ['机场', 1, 2],
  ['舞台', 1, 2, 3, 4],
  ['表情包', 1, 4],
  ['签售会', 1, 3],
]

const kept = records(() => ({
  list: SAMPLES.flatMap(([name, ...starids]) =>
    starids.map((starid): StarTag => ({ id: nextId('tag'), name, starid })),
  ),
}))

/** The most frequent tags. A picture counts once, even if it has the same tag several times. */
export function popularTags(): { name: string }[] {
  const times = new Map<string, number>()
  const names = pictures.list.flatMap(({ tags }) => [...new Set(tags.map(({ name }) => name))])
  for (const name of names) times.set(name, (times.get(name) ?? 0) + 1)
  return [...times].sort(([, one], [, other]) => other - one).map(([name]) => ({ name }))
}

/** Reads the tags of a picture with their positions. */
export function readTags(
  sent: unknown,
  userid: number,
  { starid, lsize }: Pick<StoredPicture, 'starid' | 'lsize'>,
): StoredTag[] {
  const height = (WIDTH * lsize.height) / lsize.width
  const within = (value: unknown, least: number, most: number) =>
    Math.round(Math.min(Math.max(number(value), least), most))
  return rowsOf(sent).map(({ tagid, pos }) => {
    const { x, y } = (pos ?? {}) as Body
    const tag = kept.list.find((row) => row.id === number(tagid) && row.starid === starid)
    if (!tag) refuse('该标签无效')
    const place = [within(x, 0, WIDTH), within(y, -height, 0)] as const
    return newTag(userid, tag.id, tag.name, ...place)
  })
}

function removeTag(picture: StoredPicture, id: number) {
  picture.tags = picture.tags.filter((tag) => tag.id !== id)
  endSuggestionsAbout(picture.id, id)
}

area({
  '/starv2/tags/dotags': ({ body }) => {
    const query = text(body.query).trim()
    const own = kept.list.filter(({ starid }) => starid === number(body.starid))
    return {
      tags: page(
        own.filter(({ name }) => name.includes(query)),
        body,
      ),
    }
  },

  /**
   * Reuses an existing tag of the same name. New tags are visible to all fans, so the handler reads `me`, which refuses
   * users who are not signed in.
   */
  '/starv2/tags/addtags': ({ me: _, body }) => {
    const { id: starid } = starOf(body.starid)
    const name = text(body.name).trim()
    if (!name) refuse('请输入标签名称')
    if (name.length > LONGEST) refuse(`标签名称最多${LONGEST}个字`)
    const known = kept.list.find((tag) => tag.starid === starid && tag.name === name)
    const tag = known ?? { id: nextId('tag'), name, starid }
    if (!known) kept.list.push(tag)
    return { tagid: tag.id }
  },

  '/starv2/tags/settags': ({ me, body }) => {
    const picture = pictureOf(body.mediaid)
    const tags = readTags(body.tags, me.id, picture)
    picture.tags.push(...tags)
    return { ids: tags.map(({ id }) => id) }
  },

  /** The author of the tag or of the picture deletes it. Everybody else can only suggest that. */
  '/starv2/tags/deltags': ({ me, body }) => {
    const picture = pictureOf(body.mediaid)
    const tag = picture.tags.find(({ id }) => id === number(body.id)) ?? refuse('该标签不存在')
    if ([tag.userid, picture.userid].includes(me.id)) return removeTag(picture, tag.id)
    const remark = typedText(body.remark, 200) || refuse('请输入删除理由')
    const { id: refid, starid, userid, ads, src, original, quality, marks } = picture
    suggest({
      userid: me.id,
      starid,
      refid,
      reftype: TAG,
      concerned: [userid, tag.userid],
      title: tag.name,
      odatas: { ads, src, original, quality, marks },
      datas: { tag, remark },
    })
  },
})

onGranted(TAG, ({ refid, datas }) => {
  const picture = pictures.list.find(({ id }) => id === refid)
  if (picture) removeTag(picture, (datas.tag as StoredTag).id)
})
