import { useRows } from '@/components/lists/useRows'
import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { fromHere } from '@/platform/pages'
import { setStorage, takeStorage } from '@/platform/storage'
import type { RowOptions } from '@/state/loads'

/** The boards of albums. Addresses count them from 0, the service from 1. */
export const albumBoards = ['实时', '日榜', '周榜', '月榜', '年榜'] as const

/** An album on a board. */
export interface AlbumRow {
  artistid: number
  artist: { name: string; author?: string; avatar?: string }
  /** Copies sold, and those of them that went through fan stations. */
  nsize: number
  ssize: number
}

export interface Album {
  name: string
  author: string
  avatar: string
  /** Copies by day. Unlike on a board, `ssize` is all of them and `nsize` the part. */
  sales?: { symd: string; ssize: number | string; nsize: number | string }[]
  /** What the fan stations bought. */
  sites?: { name: string; tsize: number }[]
}

/** What a board tells the page of an album: its place there, from 1 on, and the part of fan stations. */
interface AlbumPlace {
  index: number
  percent: number
}

declare module '@/platform/storage' {
  interface Stored {
    zhuanji_rank: AlbumPlace
  }
}

/** The rows of a board, which belong to the page that shows them. */
export const useAlbumRows = (options?: RowOptions<AlbumRow>) =>
  useRows<AlbumRow, { ostype: number }>(APIPATH.album_list, options)

/** The part of the fan stations in percent; of nothing it is 0. */
export const percentOf = ({ nsize, ssize }: Pick<AlbumRow, 'nsize' | 'ssize'>): number =>
  Number(ssize) ? Math.min(Math.round((ssize / nsize) * 100), 100) : 0

/** Opens the album that stands at a position of a board. */
export function openAlbum(row: AlbumRow, position: number, board: number) {
  setStorage('zhuanji_rank', { index: position + 1, percent: percentOf(row) })
  fromHere().open('/pages/star/album/detail', { id: row.artistid, ostype: board })
}

/** What the board has told; it does so once. */
export const takeAlbumPlace = () => takeStorage('zhuanji_rank')

export const loadAlbum = async (artistid: number, board: number): Promise<Album | undefined> =>
  (await call<{ artist: Album }>(APIPATH.album_stats, { artistid, ostype: board + 1 }))?.artist
