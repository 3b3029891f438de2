import sharp from 'sharp'
import { POSTED } from '@/areas/star/posted'
import { PICTURE } from '@/areas/star/reviewCase'
import { area, number, page, refuseAccess, text, typedText, type Body } from '../../core/area'
import { db, publicProfile, onAccountDeletion, type UserRecord } from '../../core/db'
import { artworkAt, samplePicture } from '../../core/sampleMedia'
import { addToHome } from '../home/homeData'
import { debitCoins } from '../user/wallet'
import { commentsOn, latestOn, toRow } from './comments'
import { hiddenBy } from './filters'
import { followedBy } from './friends'
import { likesOf } from './likes'
import { pictureOf, pictures, type StoredPicture } from './pictures'
import { findStar } from './stars'
import { endSuggestionsAbout, onGranted, suggest } from './suggestions'

/** Requests for viewing, buying and deleting the pictures of fans. */

/** Price of an original in coins. */
const PRICE = 1

/** Deletes a picture and closes the suggestions about it. */
function removePicture({ id }: Pick<StoredPicture, 'id'>) {
  pictures.list = pictures.list.filter((row) => row.id !== id)
  endSuggestionsAbout(id)
}

const figures = ({ id }: StoredPicture, userid = 0) => ({
  ...likesOf(POSTED.PICTURE, id, userid),
  comments: commentsOn(id).length,
})

/** A picture without the path of its original, which only buyers get. */
const toPost = (picture: StoredPicture, userid?: number) => ({
  id: picture.id,
  starid: picture.starid,
  userid: picture.userid,
  ads: picture.ads,
  src: picture.src,
  lsize: JSON.stringify(picture.lsize),
  marks: picture.marks,
  stime: picture.stime,
  ...figures(picture, userid),
  quality: picture.quality,
  original: picture.original,
})

const toCard = (picture: StoredPicture, userid?: number) => ({
  ...toPost(picture, userid),
  list: latestOn(picture.id).map((line) => toRow(line, userid)),
})

const HOTTEST = 1
const FOLLOWED = 2

const starName = (starid: number) => findStar(starid)?.star ?? ''

/** Whether a picture matches a query by its tags, its remark or its star. */
const isHit = ({ tags, marks, starid }: StoredPicture, query: string) =>
  [...tags.map(({ name }) => name), marks, starName(starid)].some((words) => words.includes(query))

function feed({ starid, userid, query, sorts }: Body, me?: UserRecord): StoredPicture[] {
  const isHidden = hiddenBy(me?.id, POSTED.PICTURE)
  const words = text(query).trim()
  const followed = new Set(followedBy(me?.id ?? 0).map(({ touserid }) => touserid))
  const rows = pictures.list
    .filter((row) => !number(userid) || row.userid === number(userid))
    // The feeds of one fan or one star include pictures that are not on the square.
    .filter((row) =>
      number(starid) ? row.starid === number(starid) : number(userid) || row.issquare,
    )
    .filter((row) => !isHidden(row.id) && (!words || isHit(row, words)))
  if (number(sorts) === FOLLOWED) return rows.filter((row) => followed.has(row.userid))
  if (number(sorts) !== HOTTEST) return rows
  const heat = (row: StoredPicture) => {
    const { likes, comments } = figures(row)
    return likes + comments
  }
  return rows
    .map((row) => [row, heat(row)] as const)
    .sort(([, one], [, other]) => other - one)
    .map(([row]) => row)
}

/** Returns the path of the uploaded file. For sample pictures, the file is created on the first purchase. */
async function originalOf(picture: StoredPicture): Promise<string> {
  if (!picture.file) {
    const photo = sharp(await samplePicture(artworkAt(picture.src)))
      .jpeg()
      .withExif({ IFD0: { Make: 'SONY', Model: 'ILCE-7M4' } })
    const bytes = new Uint8Array(await photo.toBuffer())
    picture.file = `/upfile/media/${crypto.randomUUID()}.jpg`
    db.files.set(picture.file, { type: 'image/jpeg', bytes })
  }
  return picture.file
}

area({
  '/starv2/medias/dolist': ({ body, user }) => ({
    list: page(feed(body, user), body).map((row) => toCard(row, user?.id)),
  }),

  '/starv2/medias/detail': ({ body, user }) => {
    const picture = pictureOf(body.id, refuseAccess)
    const { userid, tags, attribute } = picture
    const follows = followedBy(user?.id ?? 0).some(({ touserid }) => touserid === userid)
    return {
      datas: {
        ...toPost(picture, user?.id),
        tags,
        attribute: JSON.stringify(attribute),
        user: { userid, avatar: publicProfile(userid).avatar },
        isfocus: follows ? 1 : 0,
        download: pictures.bought.has(`${user?.id}/${picture.id}`) ? 1 : 0,
      },
    }
  },

  /** Authors delete their own pictures. For everybody else, this reports the picture. */
  '/starv2/medias/dodelete': ({ me, body }) => {
    const picture = pictureOf(body.id)
    if (picture.userid === me.id) return removePicture(picture)
    const { id, starid, userid, ads, src, original, quality, marks } = picture
    suggest({
      userid: me.id,
      starid,
      refid: id,
      reftype: PICTURE,
      concerned: [userid],
      title: marks || '图片',
      odatas: { ads, src, original, quality, marks },
      datas: { remark: typedText(body.remark, 200) },
    })
  },

  '/starv2/mine/download': async ({ me, body, origin }) => {
    const picture = pictureOf(body.mediaid)
    const key = `${me.id}/${picture.id}`
    if (!pictures.bought.has(key)) {
      debitCoins(me.id, PRICE, '下载原图')
      pictures.bought.add(key)
    }
    return { link: `${origin}${await originalOf(picture)}` }
  },
})

/** The latest featured pictures. */
addToHome((user) => {
  const isHidden = hiddenBy(user?.id, POSTED.PICTURE)
  const featured = pictures.list.filter(
    ({ id, issquare, quality }) => issquare && quality && !isHidden(id),
  )
  return { starMedias: featured.slice(0, 9).map((picture) => toCard(picture)) }
})

onGranted(PICTURE, ({ refid }) => removePicture({ id: refid }))

onAccountDeletion(({ id }) =>
  pictures.list.filter(({ userid }) => userid === id).forEach(removePicture),
)
