import { beforeEach, expect, test } from 'vitest'
import type { Conversation } from '@/areas/chat/imSrv'
import { BLOCKED } from '@/areas/market/marketRecord'
import { CHAT_SUBJECT } from '@/areas/user/talkSubjects'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import '../market/chat'
import { market } from '../market/goods'
import '../skill/chat'
import { onBoard, skill } from '../skill/skill'
import { takeMessage } from './conversations'

beforeEach(resetRecords)

const blockedGoods = () => Object.assign(market.goods[0]!, { ischeck: BLOCKED })

test.each([
  ['a task on the board', CHAT_SUBJECT.TASK, () => onBoard()[0]!, true],
  [
    'a service that was bought',
    CHAT_SUBJECT.TASK,
    () => skill.jobs.find(({ original }) => original)!,
    false,
  ],
  ['goods on sale', CHAT_SUBJECT.GOODS, () => market.goods[0]!, true],
  ['blocked goods', CHAT_SUBJECT.GOODS, blockedGoods, false],
])('a stranger writes about %s', (_, oreftype, find, isShown) => {
  const { id: orefid, userid: owner } = find()
  const stranger = db.users.at(-1)!
  takeMessage(stranger.id, owner, { oreftype, orefid }, { ostype: 1, text: '在吗' })
  const targetFor = (userid: number) => {
    const me = db.users.find(({ id }) => id === userid)!
    const { list } = handlers['/skill/webim/users']!({ me, body: {} } as Call) as {
      list: Conversation[]
    }
    return list[0]!.target
  }
  expect(!!targetFor(stranger.id)).toBe(isShown)
  expect(targetFor(owner)).toMatchObject({ id: orefid })
})
