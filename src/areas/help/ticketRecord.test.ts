import { expect, test } from 'vitest'
import { disputeControls } from './ticketRecord'

const BUYER = 1
const SELLER = 2
const dispute = { userid: BUYER, refuserid: SELLER, refid: 7, reftype: 1, status: 0 }

test.each([
  ['the seller decides about a new request', {}, SELLER, { decides: true, refused: false }],
  ['the buyer cannot decide', {}, BUYER, { decides: false, refused: false }],
  [
    'after a refusal, the buyer can ask for a ruling',
    { isreject: 1 },
    BUYER,
    { refused: true, ruling: 'askable' },
  ],
  ['no ruling for the seller', { isreject: 1 }, SELLER, { decides: false, refused: true }],
  ['only one ruling', { isreject: 1, isclient: 1 }, BUYER, { refused: true, ruling: 'asked' }],
  ['nothing in a settled ticket', { status: 1 }, SELLER, { decides: false }],
  ['nothing in a rated ticket', { status: 2, isreject: 1 }, BUYER, { refused: false }],
  ['nothing without a refund request', { reftype: 0 }, SELLER, { decides: false }],
])('%s', (_, fields, viewer, controls) => {
  const ticket = { isreject: 0, isclient: 0, ...dispute, ...fields }
  const nothing = { decides: false, refused: false, ruling: undefined }
  expect(disputeControls(ticket, viewer)).toEqual({ ...nothing, ...controls })
})
