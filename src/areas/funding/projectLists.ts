import { SAPI } from '@/libs/config'
import { getToken, queryStr } from '@/libs/core'
import { openTable } from '@/libs/openTable'

/** Lists that a project's station can download. Each has a path and a file name without extension. */
const LISTS = {
  shipping: ['/idols/mine/shipexport', '发货名单'],
  joins: ['/idols/dtask/exports', '参与名单'],
} as const

/** Downloads and opens a list. Its address contains the sign-in token, so it is used only for this download. */
export function openList(list: keyof typeof LISTS, project: number) {
  const [path, name] = LISTS[list]
  return openTable(`${SAPI}${path}?${queryStr({ s: project, __sid: getToken() })}`, name)
}
