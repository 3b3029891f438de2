import { expect, test } from 'vitest'
import { disputeControls } from './ticketRecord'

const BUYER = 1
const SELLER = 2
const dispute = { userid: BUYER, refuserid: SELLER, refid: 7, reftype: 1, status: 0 }

test.each([
  ['the seller decides while it is new', {}, SELLER, { decides: true, refused: false }],
  ['the buyer waits', {}, BUYER, { decides: false, refused: false }],
  [
    'refused, the buyer can ask for a ruling',
    { isreject: 1 },
    BUYER,
    { refused: true, ruling: 'askable' },
  ],
  ['the seller cannot', { isreject: 1 }, SELLER, { decides: false, refused: true }],
  ['asked once', { isreject: 1, isclient: 1 }, BUYER, { refused: true, ruling: 'asked' }],
  ['over', { status: 1 }, SELLER, { decides: false }],
  ['over for the buyer, too', { status: 2, isreject: 1 }, BUYER, { refused: false }],
  ['no refund at all', { reftype: 0 }, SELLER, { decides: false }],
])('%s', (_, fields, viewer, controls) => {
  const ticket = { isreject: 0, isclient: 0, ...dispute, ...fields }
  const nothing = { decides: false, refused: false, ruling: undefined }
  expect(disputeControls(ticket, viewer)).toEqual({ ...nothing, ...controls })
})
