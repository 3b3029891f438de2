import type { Route } from '@playwright/test'
import { expect, picture, test, type Phone } from './phone'

const row = (phone: Phone, title: string) =>
  phone.front.getByRole('button').filter({ hasText: title })

async function write(phone: Phone, text: string) {
  await phone.front.getByPlaceholder('请输入内容').fill(text)
  await phone.front.getByRole('button', { name: '发布' }).tap()
}

async function openTalk(phone: Phone) {
  await phone.open('/pages/chat/index')
  await row(phone, '演唱会限定小熊').tap()
  await phone.sees('好的，我想想')
  return phone
}

test('the send button also sends the word that the keyboard is still composing', async ({
  phone,
}) => {
  await phone.signIn()
  await openTalk(phone)
  const field = phone.front.getByPlaceholder('请输入内容')
  await field.tap()
  const keyboard = await phone.page.context().newCDPSession(phone.page)
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: 0, selectionEnd: text.length })
  await phone.page.keyboard.insertText('see you ')
  await compose('tomorrow')
  await phone.front.getByRole('button', { name: '发布' }).tap()
  await expect(phone.front.getByText('see you tomorrow', { exact: true })).toBeVisible()
  await expect(field).toHaveValue('')
  // The first word is enough for the button to appear.
  await compose('ok')
  await phone.front.getByRole('button', { name: '发布' }).tap()
  await expect(phone.front.getByText('ok', { exact: true })).toBeVisible()
  await compose('bye')
  await phone.page.keyboard.press('Enter')
  await expect(phone.front.getByText('bye', { exact: true })).toBeVisible()
  await expect(field).toHaveValue('')
  await expect(field).toBeFocused()
})

for (const { subject, list, title, desk, action } of [
  {
    subject: 'goods',
    list: '/pages/market/index',
    title: '二专黑胶 · 全新未拆',
    desk: 'market',
    action: '屏蔽',
  },
  {
    subject: 'a task',
    list: '/pages/skill/index_task',
    title: '生日会手幅排版',
    desk: 'skillTasks',
    action: '下架',
  },
]) {
  test(`when staff take down ${subject}, its open page says so, and the conversation continues`, async ({
    phone,
    service,
  }) => {
    await phone.signIn('13800000003')
    await phone.open(list)
    await phone.tap(title)
    await phone.tap('聊一聊')
    await phone.isOn('pages/chat/detail')
    await write(phone, '还在吗')
    await expect(phone.front.getByLabel('发送中')).toHaveCount(0)

    const { id } = (await service.desk(desk)).find(({ text }) => text.includes(title))!
    await service.operate(desk, action, { id })
    await phone.goBack()
    await expect(phone.front.getByText('未上架')).toBeVisible()
    await expect(phone.front.getByText('聊一聊')).toHaveCount(0)
    await phone.open('/pages/chat/index')
    await row(phone, '还在吗').tap()
    await expect(phone.front.locator('.talk').getByText('还在吗')).toBeVisible()
    await write(phone, '怎么下架了')
    await expect(phone.front.getByLabel('发送中')).toHaveCount(0)
    await phone.goBack()
    await expect(row(phone, '怎么下架了')).toHaveCount(1)
    // It is still the same conversation.
    await expect(row(phone, '还在吗')).toHaveCount(0)
  })
}

test('two users chat about an item, and each message arrives exactly once', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/index')
  const inbox = phone.front.locator('.messages')
  await inbox.tap()
  await row(phone, '演唱会限定小熊').tap()
  await phone.sees('二手私聊')
  await phone.sees('价格¥88')
  const lines = (person: Phone) => person.front.locator('.talk p')
  await expect(lines(phone)).toHaveCount(21)
  await write(phone, '看 abc.com')
  await phone.sees('发送内容不允许含有链接哟!')
  // A pasted text that is too long returns to the field as a whole.
  const field = phone.front.getByPlaceholder('请输入内容')
  const long = '长'.repeat(1001)
  await field.clear()
  await phone.page.keyboard.insertText(long)
  await phone.front.getByRole('button', { name: '发布' }).tap()
  await phone.sees('内容不能超过1000字')
  await expect(field).toHaveValue(long)
  await write(phone, '还在  吗')
  await expect(phone.front.getByText('还在 吗')).toBeVisible()
  await expect(phone.front.getByLabel('发送中')).toHaveCount(0)

  const other = await phoneOf('13800000002')
  await other.open('/pages/chat/index')
  await expect(row(other, '演唱会限定小熊')).toContainText('1')
  await row(other, '演唱会限定小熊').tap()
  await expect(other.front.getByText('还在 吗')).toBeVisible()
  await write(other, '在的呀')
  await expect(phone.front.getByText('在的呀')).toBeVisible()

  // Messages written offline are sent once the phone is online again.
  await phone.page.context().setOffline(true)
  await phone.sees(/网络/)
  await write(phone, '第二条')
  await expect(phone.front.getByLabel('发送中')).toHaveCount(1)
  // The waiting message is still there when the conversation is opened again.
  await phone.goBack()
  await row(phone, '演唱会限定小熊').tap()
  await phone.isOn('pages/chat/detail')
  await expect(phone.front.getByText('第二条')).toHaveCount(1)
  await expect(phone.front.getByLabel('发送中')).toHaveCount(1)
  await phone.goBack()
  await phone.isOn('pages/chat/index')
  await phone.page.context().setOffline(false)
  await expect(other.front.getByText('第二条')).toHaveCount(1)

  // The list moves the conversation to the top.
  await expect(row(phone, '演唱会限定小熊')).toContainText('第二条')
  await row(phone, '演唱会限定小熊').tap()
  await expect(phone.front.getByText('第二条')).toHaveCount(1)
  await expect(phone.front.getByLabel('发送中')).toHaveCount(0)
  await expect(phone.front.getByText('在的呀')).toHaveCount(1)
  // Scrolling up loads the oldest messages.
  const talk = phone.front.locator('.talk')
  await expect
    .poll(async () => {
      await talk.evaluate((box) => box.scrollTo({ top: -box.scrollHeight }))
      return lines(phone).count()
    })
    .toBe(49)
  await write(phone, '一会儿见')
  await expect(phone.front.getByText('一会儿见')).toBeInViewport()
  // The reply scrolls into view, too.
  await write(other, '不见不散')
  await expect(phone.front.getByText('不见不散')).toBeInViewport()
  await phone.goBack()
  const unread = row(phone, '演唱会限定小熊').locator('i')
  await expect(unread).toHaveCount(0)

  // A message that arrives just as the user leaves is unread, even if the phone reports the conversation as read later.
  await row(phone, '演唱会限定小熊').tap()
  await expect(phone.front.getByText('一会儿见')).toBeVisible()
  await phone.settles()
  const answerFirst = async (report: Route) => {
    await write(other, '等等')
    await expect(other.front.getByLabel('发送中')).toHaveCount(0)
    await report.continue()
  }
  await phone.interceptNext('**/skill/webim/setim', answerFirst)
  await phone.goBack()
  await expect(unread).toHaveText('1')

  // Messages that arrive after the conversation is closed are unread.
  await phone.goBack()
  await phone.isOn('pages/mine/index')
  // The app starts to count a few seconds after its start.
  await expect(async () => {
    const unread = parseInt(await inbox.innerText())
    await write(other, '晚安')
    await expect(inbox).toHaveText(String(unread + 1), { timeout: 1000 })
  }).toPass()
})

test('the inbox keeps its place when the user returns to the app', async ({ phone, phoneOf }) => {
  // Another user has written about 25 items while their phone was offline.
  const sent = { userid: 10086202, refid: 10086201, reftype: 0, oreftype: 3, stime: 0 }
  const waiting = Array.from({ length: 25 }, (_, orefid) => ({
    ...sent,
    orefid,
    seqno: `waiting${orefid}`,
    msg: { ostype: 1, text: '在吗' },
  }))
  const other = await phoneOf('13800000002')
  await other.page.addInitScript(
    (waiting) => localStorage.setItem('_UNSENT_', waiting),
    JSON.stringify(waiting),
  )
  await other.open()
  // All of them have arrived before the inbox opens.
  await other.page.waitForFunction(() => !localStorage.getItem('_UNSENT_')?.includes('waiting'))

  await phone.signIn()
  await phone.open('/pages/chat/index')
  const oldest = row(phone, '林夏应援站')
  await expect(row(phone, '在吗')).toHaveCount(20)
  await row(phone, '在吗').last().scrollIntoViewIfNeeded()
  await oldest.scrollIntoViewIfNeeded()
  await phone.returnToApp()
  await phone.settles()
  await expect(oldest).toBeInViewport()
})

test('the inbox shows a new message although the response to the last reload was lost', async ({
  phone,
  service,
}) => {
  await phone.page.clock.install()
  await phone.signIn()
  await phone.open('/pages/chat/index')
  await phone.settles()
  const remind = async () => {
    const said = (await service.desk('conversations')).find(({ text }) => text.includes('→ 小满'))
    await service.operate('conversations', '发送交易提醒', { id: said!.id })
  }
  const isLost = new Promise<void>((lost) => phone.interceptNext('**/webim/users', () => lost()))
  await remind()
  await isLost
  await remind()
  await phone.page.clock.runFor(20_000)
  await expect(row(phone, '请在平台内下单')).toContainText('2')
})

for (const { talk, path, way } of [
  { talk: 'chat', path: '**/webim/immsgs', way: [/^演唱会限定小熊/] },
  { talk: 'ticket', path: '**/event/replys', way: [/^我的工单/, /^手幅的快递一直没有到/] },
]) {
  test(`messages of a ${talk} stay in place when older ones arrive, and a pull retries a failed load`, async ({
    phone,
  }) => {
    await phone.signIn()
    await phone.open('/pages/chat/index')
    for (const step of way) await phone.tap(step)
    const lines = phone.front.locator('.line p')
    await expect(lines).toHaveCount(20)
    await phone.settles()
    const oldest = (await lines.first().elementHandle())!
    const top = async () => (await oldest.boundingBox())!.y
    let calls = 0
    await phone.page.route(path, (route) => (calls++ ? route.fallback() : route.abort()))
    await phone.front.locator('.talk').evaluate((box) => box.scrollTo({ top: -box.scrollHeight }))
    await expect.poll(() => calls).toBe(1)
    await phone.settles()
    const before = await top()
    // The finger rests before it is lifted. Otherwise the list would roll on into the older messages.
    await phone.swipe([180, 300], [180, 600], () => phone.page.waitForTimeout(100))
    await expect(lines).toHaveCount(40)
    await phone.settles()
    expect(await top()).toBeCloseTo(before, 0)
    // The next page waits until the user has read this one.
    expect(calls).toBe(2)
  })
}

for (const browser of ['a browser with scroll anchoring', 'Safari, which has none']) {
  test(`a reader keeps their place when new messages arrive, in ${browser}`, async ({
    phone,
    service,
  }) => {
    const lines = phone.front.locator('.line p')
    /** Scrolls up, and returns a function that tells how far a message on the screen has moved since. */
    const startReading = async () => {
      if (browser.startsWith('Safari')) {
        const content = '* { overflow-anchor: none; content-visibility: visible !important }'
        await phone.page.addStyleTag({ content })
      }
      await phone.settles()
      await phone.swipe([180, 300], [180, 650], () => phone.page.waitForTimeout(100))
      await phone.settles()
      const read = await lines.last().evaluateHandle((last) => {
        const box = last.closest('.talk')!
        const { bottom } = box.getBoundingClientRect()
        const seen = [...box.querySelectorAll('.line p')]
        return seen.findLast((line) => line.getBoundingClientRect().bottom < bottom)!
      })
      expect(await lines.last().evaluate((last, read) => last === read, read)).toBe(false)
      const { y } = (await read.boundingBox())!
      return async () => (await read.boundingBox())!.y - y
    }
    const say = async (text: string) => {
      for (let index = 0; index < 40; index++)
        await service.operate('rooms', '发言', { starid: 1, text })
    }
    await say('开场了')
    await phone.signIn()
    await phone.open('/pages/idols/discuss?s=1')
    await expect(lines).toHaveCount(20)
    const movedInRoom = await startReading()
    await phone.page.context().setOffline(true)
    await say('返场了')
    await phone.page.context().setOffline(false)
    // The messages that the phone has missed arrive together with older ones.
    await expect.poll(() => lines.count()).toBeGreaterThan(80)
    await phone.settles()
    expect(await movedInRoom()).toBeCloseTo(0, 0)

    await phone.open('/pages/helpcenter/state')
    await phone.tap(/^手幅的快递一直没有到/)
    await expect(lines).toHaveCount(20)
    const movedInTicket = await startReading()
    const [ticket] = (await service.desk('tickets')).filter(({ text }) =>
      text.includes('手幅的快递'),
    )
    await service.operate('tickets', '回复', { id: ticket!.id, data: '已经在派送了' })
    await phone.returnToApp()
    await expect(lines.last()).toHaveText('已经在派送了')
    expect(await movedInTicket()).toBeCloseTo(0, 0)
  })
}

test('a user who was offline receives each missed picture once, and can open it', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await openTalk(phone)
  const other = await openTalk(await phoneOf('13800000002'))
  const pictures = (person: Phone) => person.front.getByRole('button', { name: '查看大图' })
  const [first, ...others] = [await picture(), await picture(), await picture()]
  await phone.pickFiles('发送图片', first!)
  await expect(pictures(other)).toHaveCount(1)
  await other.page.context().setOffline(true)
  await other.sees(/网络/)
  await write(other, '收到一张')
  await phone.pickFiles('发送图片', others)
  await expect(pictures(phone)).toHaveCount(3)
  await expect(phone.front.getByLabel('发送中')).toHaveCount(0)
  await other.page.context().setOffline(false)
  await expect(pictures(other)).toHaveCount(3)
  await expect(other.front.getByText('收到一张')).toHaveCount(1)
  await expect(other.front.getByLabel('发送中')).toHaveCount(0)
  await pictures(other).nth(1).tap()
  await other.sees('2 / 3')
  await other.goBack()
  await other.isOn('pages/chat/detail')

  // A user who goes back during an upload is warned first.
  let release = () => {}
  const held = new Promise<void>((done) => (release = done))
  await phone.page.route('**/upfile/main', (route) => held.then(() => route.continue()))
  const uploads = phone.page.waitForRequest('**/upfile/main')
  await phone.pickFiles('发送图片', first!)
  await uploads
  await phone.goBack()
  await phone.sees('文件还在上传')
  release()
  await expect(pictures(other)).toHaveCount(4)
  await phone.isOn('pages/chat/detail')
})

test('each open chat keeps its own partner after the phone has discarded the app', async ({
  phone,
}) => {
  await phone.signIn()
  await openTalk(phone)
  await phone.follow('/pages/chat/index')
  await row(phone, '接机视频剪辑').tap()
  await phone.sees('要的，名单晚点发你')
  await phone.reload()
  await phone.sees('要的，名单晚点发你')
  await phone.goBack()
  await phone.isOn('pages/chat/index')
  await phone.goBack()
  await phone.sees('好的，我想想')
  await phone.sees('价格¥88')
  await write(phone, '想好了吗')
  await expect(phone.front.getByLabel('发送中')).toHaveCount(0)
  await phone.goBack()
  await expect(row(phone, '演唱会限定小熊')).toContainText('想好了吗')
})

/**
 * Lets the users write in turn, while one after another is offline for a few messages. One request never gets a
 * response.
 */
async function talkOnBadLines(people: Phone[], placeholder: string) {
  const texts = Array.from({ length: 42 }, (_, index) => `第${index + 1}句`)
  const offline = (index: number, isOffline: boolean) =>
    people[Math.floor(index / 6) % people.length]!.page.context().setOffline(isOffline)
  for (const person of people) await person.settles()
  await people[0]!.interceptNext('**/skill/webim/*msgs', () => {})
  for (const [index, text] of texts.entries()) {
    if (index % 6 === 1) await offline(index, true)
    const field = people[index % people.length]!.front.getByPlaceholder(placeholder)
    await field.fill(text)
    await field.press('Enter')
    if (index % 6 === 4) await offline(index, false)
  }
  const heard = ({ front }: Phone) =>
    front
      .locator('.line p')
      .getByText(/^第\d+句$/)
      .allTextContents()
  for (const person of people)
    await expect.poll(async () => (await heard(person)).toSorted()).toEqual(texts.toSorted())
  const [first, ...others] = people
  for (const other of others) await expect.poll(() => heard(other)).toEqual(await heard(first!))
}

test('two users with unstable connections see the same conversation, even on a second phone', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  const people = [phone, await phoneOf('13800000002'), await phoneOf('13800000001')]
  for (const person of people) await openTalk(person)
  await talkOnBadLines(people, '请输入内容')
})

test('three users with unstable connections see the same messages in the chat room of a star', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  const people = [await phoneOf('13800000002'), await phoneOf('13800000003'), phone]
  const comeBack = await phone.loseService('**/skill/webim/*')
  for (const person of people) await person.open('/pages/idols/discuss?s=1')
  await phone.settles()
  await expect(phone.front.getByText('广场频道')).toHaveCount(0)
  comeBack()
  for (const person of people) await person.sees('安可那段')
  await talkOnBadLines(people, '请输入要回复的内容')
})

/**
 * Collects a phone's connections to the chat server, so that a test can close them, or let them die silently: they stay
 * open and forward nothing.
 */
async function chatLines({ page }: Phone) {
  const lines: { close(): Promise<void>; die(): void }[] = []
  await page.routeWebSocket(/\/im$/, (line) => {
    const server = line.connectToServer()
    const die = () => [line, server].forEach((end) => end.onMessage(() => {}))
    lines.push({ close: () => line.close(), die })
  })
  return lines
}

/** Locks the phone, which stops the timers of the app. The returned function unlocks it. */
async function lock({ page }: Phone) {
  const hide = (isHidden: boolean) =>
    page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, isHidden)
  await page.clock.pauseAt(Date.now() + 1000)
  await hide(true)
  return async () => {
    await page.clock.resume()
    await hide(false)
  }
}

test('messages on a dead connection arrive once and in order, even if the phone closes the app', async ({
  phone,
  phoneOf,
  service,
}) => {
  await service.beStrict()
  const lines = await chatLines(phone)
  await phone.page.clock.install()
  await phone.signIn()
  await openTalk(phone)
  const other = await openTalk(await phoneOf('13800000002'))
  const texts = ['到楼下了', '好', '好', '看到你了']
  const said = ({ front }: Phone) =>
    front
      .locator('.talk p')
      .getByText(/^(到楼下了|好|看到你了)$/)
      .allTextContents()
  const waiting = phone.front.getByLabel('发送中')

  await phone.settles()
  lines.at(-1)!.die()
  await write(phone, texts[0]!)
  await expect(waiting).toHaveCount(1)
  const unlock = await lock(phone)
  await expect.poll(() => said(other)).toEqual(texts.slice(0, 1))
  await unlock()
  await expect(waiting).toHaveCount(0)

  const comeBack = await phone.loseService('**/skill/webim/setim')
  lines.at(-1)!.die()
  await write(phone, texts[1]!)
  await write(phone, texts[2]!)
  await expect(waiting).toHaveCount(2)
  await phone.reload()
  comeBack()
  await write(phone, texts[3]!)
  for (const person of [phone, other]) await expect.poll(() => said(person)).toEqual(texts)
  await expect(waiting).toHaveCount(0)
})

test('a user who only reads receives messages although the connection is dead', async ({
  phone,
  phoneOf,
}) => {
  const lines = await chatLines(phone)
  await phone.page.clock.install()
  await phone.signIn()
  await openTalk(phone)
  const other = await openTalk(await phoneOf('13800000002'))
  await phone.settles()
  // A quiet connection is kept.
  await phone.page.clock.fastForward(40_000)
  await phone.settles()
  expect(lines).toHaveLength(1)
  lines[0]!.die()
  await write(other, '周六见吗')
  await expect(other.front.getByLabel('发送中')).toHaveCount(0)
  await phone.page.clock.fastForward(40_000)
  // The service sets the app's clock back, so about 35 seconds pass in real time.
  await expect(phone.front.getByText('周六见吗')).toBeVisible({ timeout: 90_000 })
  await expect.poll(() => lines.length).toBe(2)
  await phone.settles()
  await write(other, '我先走了')
  await phone.sees('我先走了')

  // A quiet connection stays in use if no new one can be opened when the user returns.
  const comeBack = await phone.intercept('**/config/websocks', (call) =>
    call.fulfill({ status: 502 }),
  )
  await phone.page.clock.fastForward(40_000)
  await phone.returnToApp()
  await phone.sees('点击重试')
  await write(other, '别忘了带票')
  await phone.sees('别忘了带票')
  await expect(phone.front.getByText('点击重试')).toHaveCount(0)
  comeBack()

  // A missed message stays unread, even if the user has written something since. A pending load would still fetch it.
  await phone.settles()
  lines[1]!.die()
  await write(other, '到家了')
  await expect(other.front.getByLabel('发送中')).toHaveCount(0)
  await write(phone, '路上小心')
  await phone.goBack()
  await expect(row(phone, '演唱会限定小熊').locator('i')).toHaveText('1')

  // The app replaces the dead connection when the user returns.
  await phone.page.clock.fastForward(40_000)
  await phone.returnToApp()
  await expect.poll(() => lines.length).toBe(3)
})

test('the number of unread messages is right after a restart of the chat server, without opening a chat', async ({
  phone,
  service,
}) => {
  const lines = await chatLines(phone)
  await phone.page.clock.install()
  await phone.signIn()
  await phone.open('/pages/mine/index')
  const inbox = phone.front.locator('.messages')
  await expect(inbox).toHaveText(/\d/)
  const unread = parseInt(await inbox.innerText())
  await phone.settles()
  await lines[0]!.close()
  const said = (await service.desk('conversations')).find(({ text }) => text.includes('→ 小满'))
  await service.operate('conversations', '发送交易提醒', { id: said!.id })
  await phone.page.clock.fastForward(20_000)
  await expect(inbox).toHaveText(String(unread + 1))
})

test('without a chat connection, messages are sent when the user closes the chat or returns to the app', async ({
  phone,
  service,
}) => {
  const lines = await chatLines(phone)
  const has = async (desk: string, text: string) =>
    (await service.desk(desk)).filter((said) => said.text.includes(text)).length
  await phone.signIn()
  await phone.open('/pages/idols/discuss?s=1')
  await phone.sees('安可那段')
  await expect.poll(() => lines.length).toBe(1)
  await lines[0]!.close()
  await phone.sees('点击重试')
  const field = phone.front.getByPlaceholder('请输入要回复的内容')
  await field.fill('在房间里说')
  await field.press('Enter')
  await phone.open('/pages/chat/index')
  await row(phone, '演唱会限定小熊').tap()
  await write(phone, '私下说')
  await expect(phone.front.getByLabel('发送中')).toHaveCount(1)
  await phone.goBack()
  await expect.poll(() => has('conversations', '私下说')).toBe(1)
  await phone.returnToApp()
  await expect.poll(() => has('rooms', '在房间里说')).toBe(1)
  expect(await has('conversations', '私下说')).toBe(1)

  // Messages that arrive without a connection are counted as soon as there is one.
  await phone.settles()
  await lines.at(-1)!.close()
  await phone.sees('点击重试')
  const said = (await service.desk('conversations')).find(({ text }) => text.includes('→ 小满'))
  await service.operate('conversations', '发送交易提醒', { id: said!.id })
  await phone.tap(/点击重试/)
  await phone.tap('点击重连')
  await expect(row(phone, '请在平台内下单').locator('i')).toHaveText('1')
})

test('a message that one user could not send waits for them while another user is signed in on the phone', async ({
  phone,
  service,
}) => {
  const lines = await chatLines(phone)
  await phone.signIn()
  await phone.open('/pages/chat/index')
  await row(phone, '演唱会限定小熊').tap()
  await phone.sees('好的，我想想')
  await expect.poll(() => lines.length).toBe(1)
  // From here on, no chat connection can be opened.
  const comeBack = await phone.intercept('**/config/websocks', (call) => call.abort())
  await lines[0]!.close()
  await phone.sees('点击重试')
  await write(phone, '只给你看')
  await expect(phone.front.getByLabel('发送中')).toHaveCount(1)
  await phone.front.getByPlaceholder('请输入内容').fill('还有')
  const [session] = await service.desk('sessions')
  await service.operate('sessions', '下线', { id: session!.id })
  await phone.returnToApp()
  await phone.typeSignIn('13800000003')
  await phone.isOn('pages/chat/index')
  await phone.sees('谢谢！')
  comeBack()
  await phone.returnToApp()
  await phone.settles()
  const said = async () =>
    (await service.desk('conversations')).filter(({ text }) => text.includes('只给你看'))
  expect(await said()).toEqual([])
  const [other] = await service.desk('sessions')
  await service.operate('sessions', '下线', { id: other!.id })
  await phone.returnToApp()
  await phone.tap('登录')
  await phone.typeSignIn('13800000001')
  await expect
    .poll(async () => (await said()).map(({ text }) => text))
    .toEqual(['小满 → 一只栗子：只给你看'])
})

test('notifications count as unread until they are opened, and link to their subject', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/chat/index')
  const entry = phone.front.getByRole('button', { name: /站内通知/ })
  await expect(entry).toContainText(/\d/)
  await entry.tap()
  const notice = phone.front.getByRole('article').filter({ hasText: '订单待付款' })
  await expect(notice).toBeVisible()
  // A page opens without waiting for requests that it doesn't need.
  const answer = await phone.holdAnswer('**/user/basicv2')
  await notice.getByText('立即查看').tap()
  await phone.isOn('pages/mine/order')
  answer()
  await phone.goBack()
  await phone.goBack()
  await expect(entry).toHaveText('站内通知')
})

test('a user chats under a persona in the room of a star, gets a reply, and can be muted', async ({
  phone,
  phoneOf,
  service,
}) => {
  const ROOM = '/pages/idols/discuss?s=1'
  const head = await phoneOf('13800000003')
  const [station] = await service.desk('stations')
  await service.operate('stations', '设为理事站', { id: station!.id })
  await phone.signIn()
  await phone.open(ROOM)
  const line = (person: Phone, text: string) =>
    person.front.locator('.line').filter({ hasText: text })
  await expect(line(phone, '安可那段')).toBeVisible()
  const field = phone.front.getByPlaceholder('请输入要回复的内容')
  await field.fill('今晚也要加油')
  await phone.front.getByRole('button', { name: '表情' }).tap()
  await phone.front.getByRole('button', { name: '爱心' }).tap()
  await phone.front.getByRole('button', { name: '发布' }).tap()
  await expect(line(phone, '今晚也要加油').getByAltText('爱心')).toBeVisible()

  await head.open(ROOM)
  const said = line(head, '今晚也要加油')
  await expect(said).toContainText('月亮背面的人')
  // The page must not contain the id of the user behind the persona.
  const kept = await head.page.evaluate(() => JSON.stringify(document.body.innerHTML))
  expect(kept).not.toContain('10086201')
  await head.hold(said.locator('p'))
  await head.front.getByText('引用').tap()
  const answer = head.front.getByPlaceholder('请输入要回复的内容')
  await answer.fill('I love you')
  // This Enter key only confirms a character of the input method.
  await answer.dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  await expect(answer).toHaveValue('I love you')
  await answer.press('Enter')
  await expect(line(phone, 'I love you')).toContainText('月亮背面的人：今晚也要加油')

  await said.locator('img').first().tap()
  await head.front.getByText('屏蔽发言').tap()
  await head.front.getByText('屏蔽发言5天').tap()
  await head.front.getByText('确定').tap()
  await head.sees('禁言成功')
  await phone.sees('您被禁言了')
  await expect(line(phone, '5天的发言权限')).toBeVisible()
  await phone.reload()
  await expect(line(phone, '5天的发言权限')).toBeVisible()
  await field.fill('我还能说话吗')
  await phone.front.getByRole('button', { name: '发布' }).tap()
  await phone.sees('您已被禁言，无法发送消息')
  await service.operate('clock', '快进', { hours: 5 * 24 })
  // The phone learns the new time a moment later.
  await expect(async () => {
    await phone.front.getByRole('button', { name: '发布' }).tap()
    await expect(line(head, '我还能说话吗')).toBeVisible({ timeout: 3000 })
  }).toPass()

  // A user who is muted while a message is waiting sees why it isn't sent, even on another page, and gets the text
  // back.
  await phone.settles()
  phone.forgetToasts()
  await phone.page.context().setOffline(true)
  await field.fill('等一下')
  await field.press('Enter')
  await expect(line(phone, '等一下')).toBeVisible()
  await line(head, '我还能说话吗').locator('img').first().tap()
  await head.front.getByText('屏蔽发言').tap()
  await head.front.getByText('屏蔽发言1天').tap()
  await head.front.getByText('确定').tap()
  await head.sees('禁言成功')
  await phone.open('/pages/chat/index')
  await phone.page.context().setOffline(false)
  await phone.sees('您已被禁言，无法发送消息')
  await phone.open('/pages/idols/discuss')
  await phone.sees('广场频道')
  await phone.sees('我还能说话吗')
  await expect(line(phone, '等一下')).toHaveCount(0)
  await expect(field).toHaveValue('等一下')
})
