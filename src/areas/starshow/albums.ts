import { useRows } from '@/components/lists/useRows'
import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { currentPageNavigation } from '@/platform/pages'
import { setStorage, takeStorage } from '@/platform/storage'
import type { RowOptions } from '@/state/loads'

/** The album charts. Page addresses number them from 0, the service from 1. */
export const albumBoards = ['实时', '日榜', '周榜', '月榜', '年榜'] as const

/** An album in a chart. */
export interface AlbumRow {
  artistid: number
  artist: { name: string; author?: string; avatar?: string }
  /** Copies sold in total (`nsize`) and through fan stations (`ssize`). */
  nsize: number
  ssize: number
}

export interface Album {
  name: string
  author: string
  avatar: string
  /** Copies by day. Here, unlike in a chart, `ssize` is the total and `nsize` the part of the fan stations. */
  sales?: { symd: string; ssize: number; nsize: number }[]
  /** Copies bought by each fan station. */
  sites?: { name: string; tsize: number }[]
}

/** Passed from a chart to the album's page: the place (from 1), and the percentage of the fan stations. */
interface AlbumPlace {
  index: number
  percent: number
}

declare module '@/platform/storage' {
  interface Stored {
    zhuanji_rank: AlbumPlace
  }
}

/** Lists the albums of a chart. The rows belong to the page that shows them. */
export const useAlbumRows = (options?: RowOptions<AlbumRow>) =>
  useRows<AlbumRow, { ostype: number }>(APIPATH.album_list, {
    ...options,
    shape: (row) => ({ ...row, artist: row.artist ?? { name: '' } }),
  })

/** Returns the percentage of copies sold through fan stations. Returns 0 if there are none. */
export const percentOf = ({ nsize, ssize }: Pick<AlbumRow, 'nsize' | 'ssize'>): number =>
  ssize ? Math.min(Math.round((ssize / nsize) * 100), 100) : 0

/** Opens the page of an album in a chart. */
export function openAlbum(row: AlbumRow, position: number, board: number) {
  setStorage('zhuanji_rank', { index: position + 1, percent: percentOf(row) })
  currentPageNavigation().open('/pages/star/album/detail', { id: row.artistid, ostype: board })
}

/** Returns the data that `openAlbum` has stored, and removes it from the storage. */
export const takeAlbumPlace = () => takeStorage('zhuanji_rank')

export const loadAlbum = async (artistid: number, board: number): Promise<Album | undefined> =>
  (await call<{ artist: Album }>(APIPATH.album_stats, { artistid, ostype: board + 1 }))?.artist
