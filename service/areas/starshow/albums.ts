import type { Album, AlbumRow } from '@/areas/starshow/albums'
import { dateStr, DAY } from '@/libs/core/dates'
import { area, number, page, refuse, type Body } from '../../core/area'
import { seconds } from '../../core/clock'
import { art, records } from '../../core/db'
import { CATALOGUE } from '../star/catalogue'
import { ALBUMS, UNSOLD } from './albumSamples'

/** Album sales. Rankings, shares and charts are all derived from the daily copies per album and station. */

interface StoredAlbum {
  id: number
  name: string
  author: string
  avatar: string
  /** Copies per day, today first, by fan station. The key '' stands for all other buyers. */
  sold: Map<string, number[]>
}

const YEAR = 365

/** Rankings by number. `from` and `to` are days ago, `to` is exclusive. `trend` is the number of days in the chart. */
const BOARDS: Record<number, { from: number; to: number; trend: number; tips?: string }> = {
  1: { from: 0, to: 1, trend: 7, tips: '* 今日累计，每小时更新' },
  2: { from: 1, to: 2, trend: 7, tips: '* 数据每日9点更新(日榜)' },
  3: { from: 1, to: 8, trend: 7, tips: '* 最近7天，每日9点更新' },
  4: { from: 1, to: 31, trend: 30, tips: '* 最近30天，每日9点更新' },
  5: { from: 1, to: YEAR, trend: YEAR },
}

const STATIONS = ['应援站', '全国后援会', '个人站', '数据组', '集资组', '海外站']

/** Sample sales: highest after the release, with small variations. */
function sampleSales(index: number): StoredAlbum['sold'] {
  const age = (index * 37) % 300 || 7
  const peak = 9000 * 0.9 ** ((index * 11) % ALBUMS.length)
  const buyers = ['', ...STATIONS.slice(0, 1 + (index % STATIONS.length))]
  const daily = (buyer: number) =>
    Array.from({ length: age + 1 }, (_, daysAgo) => {
      const interest = 0.2 + 0.8 * 0.9 ** (age - daysAgo)
      const mood = 0.7 + (((index + buyer) * 13 + daysAgo * 7) % 10) / 15
      return Math.round((peak * interest * mood) / (buyer + 1.5))
    })
  return new Map(buyers.map((name, buyer) => [name && CATALOGUE[index]![0] + name, daily(buyer)]))
}

const albums = records(() => ({
  list: ALBUMS.map(([name, emoji], index): StoredAlbum => ({
    id: 701 + index,
    name,
    author: CATALOGUE[index]![0],
    avatar: art(emoji),
    sold: name === UNSOLD ? new Map<string, number[]>() : sampleSales(index),
  })),
}))

const sum = (copies: readonly number[]) => copies.reduce((total, count) => total + count, 0)

/** Sold copies within some days: in total, by fan stations, and by each station. */
function salesOf({ sold }: StoredAlbum, from: number, to: number) {
  const counts = [...sold].map(([name, daily]) => ({ name, copies: sum(daily.slice(from, to)) }))
  const stations = counts.filter(({ name }) => name)
  return {
    total: sum(counts.map(({ copies }) => copies)),
    part: sum(stations.map(({ copies }) => copies)),
    stations: stations.filter(({ copies }) => copies).sort((a, b) => b.copies - a.copies),
  }
}

const boardIn = ({ ostype }: Body) => BOARDS[number(ostype)] ?? refuse('没有这个榜单')

/** Copies per day, or per month for a whole year, oldest first. */
function trendOf(album: StoredAlbum, days: number) {
  const trend = new Map<string, { total: number; part: number }>()
  for (let daysAgo = days; daysAgo > 0; daysAgo--) {
    const symd = dateStr(seconds() - daysAgo * DAY, days === YEAR ? 'Y-m' : 'm-d')
    const { total, part } = salesOf(album, daysAgo, daysAgo + 1)
    const before = trend.get(symd) ?? { total: 0, part: 0 }
    trend.set(symd, { total: before.total + total, part: before.part + part })
  }
  return album.sold.size ? [...trend] : []
}

area({
  '/activity/zhuanji': ({ body }): { list: AlbumRow[]; tips?: string } => {
    const { from, to, tips } = boardIn(body)
    const rows = albums.list.map((album): AlbumRow => {
      const { total, part } = salesOf(album, from, to)
      const { id, name, author, avatar } = album
      return { artistid: id, artist: { name, author, avatar }, nsize: total, ssize: part }
    })
    return {
      list: page(
        rows.sort((a, b) => b.nsize - a.nsize),
        body,
      ),
      tips,
    }
  },

  '/activity/zhuanji/stats': ({ body }): { artist: Album } => {
    const { from, to, trend } = boardIn(body)
    const album =
      albums.list.find(({ id }) => id === number(body.artistid)) ?? refuse('该专辑不存在')
    const { name, author, avatar } = album
    return {
      artist: {
        name,
        author,
        avatar,
        sites: salesOf(album, from, to).stations.map((row) => ({
          name: row.name,
          tsize: row.copies,
        })),
        // In this response, `ssize` is the total and `nsize` the part of the stations. It is the other way round in the
        // ranking.
        sales: trendOf(album, trend).map(([symd, { total, part }]) => ({
          symd,
          ssize: total,
          nsize: part,
        })),
      },
    }
  },
})
