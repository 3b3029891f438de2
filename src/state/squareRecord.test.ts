import { expect, test } from 'vitest'
import { storyOf } from './squareRecord'

test.each([
  [
    'typed lines',
    '<p>林夏同款</p><p>S&lt;M，&lt;b&gt;不议价</p>',
    { text: '林夏同款\nS<M，<b>不议价' },
  ],
  [
    'text that the service sends as it was typed',
    '5<6，先到先得\n包邮',
    { text: '5<6，先到先得\n包邮' },
  ],
  ['formatted text', '<p style="color: red">限量</p>', { html: '<p style="color: red">限量</p>' }],
  ['a picture', '看图<br><img src="/a.png">', { html: '看图<br><img src="/a.png">' }],
])('the description of an item has %s', (_, desc, story) =>
  expect(storyOf({ desc })).toEqual(story),
)
