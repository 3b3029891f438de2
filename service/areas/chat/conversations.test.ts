/*
 * Tests private conversations by calling the store and the service's handlers directly, without a
 * chat connection. One group checks who sees the subject of a conversation, the other how a report
 * with a refused message is handled. The records are reset before each test, so changes to goods
 * and messages don't carry over.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Conversation } from '@/areas/chat/imSrv'
import { BLOCKED } from '@/areas/market/marketRecord'
import { CHAT_SUBJECT } from '@/areas/user/talkSubjects'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords, type UserRecord } from '../../core/db'
import '../market/chat'
import { market } from '../market/goods'
import '../skill/chat'
import { onBoard, skill } from '../skill/skill'
import { takeMessage } from './conversations'

beforeEach(resetRecords)

/**
 * Changes the stored goods themselves, so the lookup during the test sees them as blocked.
 */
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
  // Conversations are listed by their latest message, so the first one is the one just started.
  // The target is looked up for the given viewer and is null if that viewer may not see it.
  const targetFor = (userid: number) => {
    const me = db.users.find(({ id }) => id === userid)!
    const { list } = handlers['/skill/webim/users']!({ me, body: {} } as Call) as {
      list: Conversation[]
    }
    return list[0]!.target
  }
  expect(!!targetFor(stranger.id)).toBe(isShown)
  // The owner sees the subject in all four cases, even where it is hidden from the stranger.
  expect(targetFor(owner)).toMatchObject({ id: orefid })
})

test('a message that is too long doesn’t hold back the others of the same report', () => {
  const [me, friend] = db.users as [UserRecord, UserRecord]
  // The index becomes the number: `report-0` has 1001 characters, one too many, and `report-1` is
  // valid. The refused one comes first, so stopping there would lose the other.
  const qmsgs = ['长'.repeat(1001), '到了吗'].map((text, seqno) => ({
    reftype: 0,
    refid: friend.id,
    seqno: `report-${seqno}`,
    msg: { ostype: 1, text },
  }))
  const call = (path: string, user: UserRecord, body: object) =>
    handlers[path]!({ me: user, body } as Call)
  // The refusal is thrown only after the whole report was processed, so the call fails although
  // the second message was stored.
  expect(() => call('/skill/webim/setmsgs', me, { qmsgs })).toThrow('内容不能超过1000字')
  expect(call('/skill/webim/immsgs', friend, { touserid: me.id, limit: 1 })).toMatchObject({
    list: [{ seqno: 'report-1' }],
  })
})
