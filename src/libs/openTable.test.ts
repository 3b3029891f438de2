import { Blob as NodeBlob } from 'node:buffer'
import { expect, test, vi } from 'vitest'
import { tableType } from './openTable'

vi.mock('@/platform/pages', () => ({}))

test.each([
  ['xlsx', 'application/octet-stream', [0x50, 0x4b, 3, 4]],
  ['xls', 'application/octet-stream', [0xd0, 0xcf, 0x11, 0xe0]],
  ['xls', 'application/vnd.ms-excel', '<table>'],
  ['csv', 'text/csv', '姓名,电话'],
])('a table is saved as .%s', async (ending, type, content) => {
  const body = typeof content === 'string' ? content : new Uint8Array(content)
  expect(await tableType(new NodeBlob([body], { type }) as Blob)).toBe(ending)
})
