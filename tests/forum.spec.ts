import { expect, test, type Phone } from './phone'

const post = (phone: Phone, title: string) =>
  phone.front.getByRole('article').filter({ hasText: title })

/** The name under which the user's reply will appear. A post may have the same name, but as plain text. */
const speaker = (phone: Phone, name: string) =>
  phone.front.getByRole('button', { name, exact: true })

test('a user posts under a persona, and replies appear under their post', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/index')
  await phone.front.getByLabel('发帖').tap()
  await phone.front.getByPlaceholder('请写一个有吸引力的小标题').fill('返场')
  await phone.tap('发表')
  await phone.sees('标题需要3个字符以上')
  await phone.front.getByPlaceholder('请写一个有吸引力的小标题').fill('有人录了安可吗')
  await phone.front.getByPlaceholder('这一刻的想法...').fill('想再听一遍')
  await phone.sees('月亮背面的人')
  await phone.tap('发表')
  await phone.sees('发布成功')
  await phone.isOn('pages/star/anony/index')
  await expect(phone.front.getByRole('article').first()).toContainText('月亮背面的人')

  const friend = await phoneOf('13800000002')
  await friend.open('/pages/star/anony/index')
  const found = post(friend, '有人录了安可吗')
  await found.getByLabel('点赞或评论').tap()
  await found.getByText('评论').tap()
  await friend.front.getByRole('radio', { name: '本人说' }).tap()
  const field = friend.front.getByPlaceholder('回复“月亮背面的人”')
  await field.fill('我录了')
  await friend.front.getByRole('article').nth(8).scrollIntoViewIfNeeded()
  await expect(field).toHaveValue('我录了')
  await friend.tap('发布')
  await expect(found.getByText('一只栗子：我录了')).toBeInViewport()

  await phone.tap('有人录了安可吗')
  const words = phone.front.getByPlaceholder('请输入要回复的内容')
  await words.fill('发我一份')
  // Another user replies in the meantime.
  await found.getByText('一只栗子：我录了').tap()
  await friend.front.getByPlaceholder('回复“一只栗子”').fill('等我传上来')
  await friend.tap('发布')
  await expect(found.getByText('等我传上来')).toBeVisible()
  // Tapping a reply turns the draft into an answer to it, and the field shows that.
  await phone.tap(/我录了/)
  await phone.sees('回复“一只栗子”')
  await phone.tap('发布')
  await expect(phone.front.getByText('发我一份')).toContainText(/楼主.*回复.*一只栗子/s)
  // The keyboard closes, so that the user sees the replies.
  await expect(phone.front.getByRole('textbox')).not.toBeFocused()
  await phone.front.getByPlaceholder('回复“一只栗子”').fill('还有谁去了')
  await phone.front.getByRole('button', { name: '不回复一只栗子' }).tap()
  await phone.tap('发布')
  await expect(phone.front.getByText('还有谁去了')).not.toContainText('回复')
  await expect(phone.front.getByRole('heading', { name: '回复 4' })).toBeVisible()
  await phone.goBack()
  await expect(post(phone, '有人录了安可吗')).toContainText(
    /还有谁去了.*发我一份.*等我传上来.*我录了/s,
  )
})

for (const { back, index, end, anchoring } of [
  { back: 'to a post without replies', index: 0, end: 100, anchoring: 'auto' },
  { back: 'to a long thread', index: 2, end: 100, anchoring: 'auto' },
  { back: 'past a post, without scroll anchoring', index: 0, end: -20, anchoring: 'none' },
]) {
  test(`replies reload when the user scrolls back ${back}, and the next post stays in place`, async ({
    phone,
    phoneOf,
    service,
  }) => {
    // Then only the loaded replies tell that there are any.
    await service.beStrict()
    await phone.open('/pages/star/anony/index')
    await phone.page.addStyleTag({ content: `.list { overflow-anchor: ${anchoring} }` })
    const posts = phone.front.getByRole('article')
    await posts.nth(8).scrollIntoViewIfNeeded()

    const friend = await phoneOf('13800000002')
    await friend.open(`/pages/star/anony/detail?id=${3001 + index}`)
    await friend.front.getByRole('textbox').fill('刚刚散场')
    await friend.tap('发布')
    await expect(friend.front.getByText('刚刚散场')).toBeVisible()

    await service.operate('clock', '快进', { hours: 1 / 60 })
    let arrive = () => {}
    const arrived = new Promise<void>((resolve) => (arrive = resolve))
    await phone.page.route('**/reply/dolist', (route) => arrived.then(() => route.continue()))
    const next = posts.nth(index + 1)
    /** Scrolls to where this much (px) of the post above is visible, and returns the place of the next one. */
    const showEnd = (height: number) =>
      next.evaluate((post, height) => {
        post.scrollIntoView()
        post.closest('.list')!.scrollBy(0, -height)
        return post.getBoundingClientRect().top
      }, height)
    const asked = phone.page.waitForRequest('**/reply/dolist')
    await showEnd(100)
    await asked
    const top = await showEnd(end)
    arrive()
    await expect(posts.nth(index)).toContainText('刚刚散场')
    expect((await next.boundingBox())!.y).toBeCloseTo(top, -1)
  })
}

/** Sends a post from the list. Its response arrives when the returned function is called. */
async function sendPost(phone: Phone) {
  await phone.signIn()
  await phone.open('/pages/star/anony/index')
  await phone.front.getByLabel('发帖').tap()
  await phone.front.getByPlaceholder('请写一个有吸引力的小标题').fill('散场后的夜路')
  await phone.front.getByPlaceholder('这一刻的想法...').fill('有人同路吗')
  await phone.sees('月亮背面的人')
  const arrive = await phone.holdAnswer('**/anonymous/dopost')
  const sent = phone.page.waitForRequest('**/anonymous/dopost')
  await phone.tap('发表')
  await sent
  return arrive
}

test('a user who leaves before a post is saved still sees it in the list', async ({ phone }) => {
  const arrive = await sendPost(phone)
  await phone.goBack()
  await phone.isOn('pages/star/anony/index')
  await phone.sees('今晚的返场')
  arrive()
  await expect(post(phone, '散场后的夜路')).toBeVisible()
})

test('a post that was sent while another page opened is not there to be sent again', async ({
  phone,
}) => {
  await phone.page.clock.install()
  const arrive = await sendPost(phone)
  await phone.follow('/pages/mine/order')
  await phone.isOn('pages/mine/order')
  arrive()
  await phone.sees('发布成功')
  // By now, the form would have closed.
  await phone.page.clock.runFor(1000)
  await phone.goBack()
  await phone.isOn('pages/star/anony/index')
  await expect(post(phone, '散场后的夜路')).toHaveCount(1)
})

test('a user who cancels the sign-in for a new post can still leave the page', async ({
  phone,
}) => {
  await phone.open('/pages/star/anony/add')
  await phone.isOn('pages/signin/login')
  await phone.front.getByRole('button', { name: '关闭' }).tap()
  await phone.isOn('pages/star/anony/add')
  await phone.front.getByRole('button', { name: '首页' }).tap()
  await phone.isOn('pages/index/index')
})

test('a user composes the next reply while the last one is being sent', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/detail?id=3001')
  const field = phone.front.getByPlaceholder('请输入要回复的内容')
  await expect(speaker(phone, '月亮背面的人')).toBeVisible()
  await field.tap()
  const keyboard = await phone.page.context().newCDPSession(phone.page)
  const compose = (text: string) => {
    const caret = { selectionStart: text.length, selectionEnd: text.length }
    return keyboard.send('Input.imeSetComposition', { text, ...caret })
  }
  /** Sends the typed reply, and composes a word before the response arrives. */
  const sendAndCompose = async (reply: string, next: string) => {
    const answer = await phone.holdAnswer('**/reply/docomment')
    await phone.tap('发布')
    await compose(next)
    answer()
    await expect(phone.front.getByText(`：${reply}`)).toBeVisible()
  }
  await phone.page.keyboard.insertText('真好听')
  await sendAndCompose('真好听', 'wo')
  await compose("wo'ye")
  await phone.page.keyboard.insertText('我也')
  await expect(field).toHaveValue('我也')
  // On Android, a Latin word stays in composition until the next tap.
  await sendAndCompose('我也', 'ok')
  await phone.tap('发布')
  await expect(phone.front.getByText('：ok')).toBeVisible()
  await expect(field).toHaveValue('')
})

for (const [what, change] of [
  ['types on', (phone: Phone) => phone.page.keyboard.type('啊')],
  ['switches to their own name', (phone: Phone) => phone.tap('本人说')],
] as const) {
  test(`a reply waits for another tap if the user ${what} before the personas have loaded`, async ({
    phone,
  }) => {
    await phone.signIn()
    // The page requests the personas, and the tap requests them again.
    const personas = '**/anonymous/rnduser'
    const held = [await phone.holdAnswer(personas), await phone.holdAnswer(personas)]
    await phone.open('/pages/star/anony/detail?id=3001')
    const field = phone.front.getByPlaceholder('请输入要回复的内容')
    await field.fill('真好听')
    const asked = phone.page.waitForRequest(personas)
    await phone.tap('发布')
    await asked
    await change(phone)
    for (const answer of held) answer()
    await phone.settles()
    await expect(phone.front.getByText('：真好听')).toHaveCount(0)
    await expect(field).toHaveValue(/^真好听/)
  })
}

test('a new reply scrolls into view, and the input bar does not cover it', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/detail?id=3003')
  await phone.front.locator('.reply').nth(15).scrollIntoViewIfNeeded()
  await phone.front.getByRole('textbox').fill('我也录了')
  await phone.tap('发布')
  const own = phone.front.locator('.reply', { hasText: '我也录了' })
  await expect(own).toBeInViewport()
  // The reply must be tappable at its upper edge, too.
  const { x, y } = (await own.boundingBox())!
  await phone.tapAt(x + 100, y + 4)
  await expect(phone.front.getByPlaceholder(/^回复“/)).toBeFocused()
})

test('a reply is sent under the name shown in the bar, even if it was chosen on another page', async ({
  phone,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/star/anony/index')
  const answer = async () => {
    const first = phone.front.getByRole('article').first()
    await first.getByLabel('点赞或评论').tap()
    await first.getByText('评论').tap()
  }
  const who = phone.front.getByRole('button', { name: /^末班车上的人$|^一只栗子$/ })
  await answer()
  await phone.front.getByRole('radio', { name: '隐秘说' }).tap()
  const persona = (await who.textContent())!
  await phone.front.getByRole('article').first().locator('.head').tap()
  await phone.front.getByRole('radio', { name: '本人说' }).tap()
  await phone.goBack()
  await expect(who).toHaveText('一只栗子')
  const field = phone.front.getByPlaceholder(/^回复/)
  await field.fill('我也在')
  // The user types on while a slow request is being sent.
  const arrive = await phone.holdAnswer('**/reply/docomment')
  await phone.tap('发布')
  await field.pressSequentially('还有')
  arrive()
  await expect(phone.front.getByText('我也在')).toContainText('一只栗子')
  await expect(field).toHaveValue('还有')
  expect(persona).not.toBe('一只栗子')

  // A user can take back a like after switching between persona and own name.
  await phone.front.getByRole('article').first().locator('.head').tap()
  const likes = phone.front.locator('.likes .van-image, .likes img')
  const before = await likes.count()
  await phone.front.getByLabel('点赞或评论').tap()
  await phone.tap('点赞')
  await expect(likes).toHaveCount(before + 1)
  await phone.front.getByRole('radio', { name: '隐秘说' }).tap()
  await phone.front.getByLabel('点赞或评论').tap()
  await phone.tap('取消')
  await expect(likes).toHaveCount(before)
})

test('a user hides a post only for themselves, and its author deletes it for everybody', async ({
  phone,
  phoneOf,
}) => {
  const friend = await phoneOf('13800000002')
  await friend.open('/pages/star/anony/detail?id=3001')
  await friend.front.getByLabel('更多').tap()
  await friend.tap('屏蔽帖子')
  await friend.tap('确定')
  await friend.sees('屏蔽成功')
  await friend.open('/pages/star/anony/index')
  await friend.sees('7小时前')
  await expect(friend.front.getByText('2小时前', { exact: true })).toHaveCount(0)

  await phone.signIn()
  await phone.open('/pages/star/anony/index')
  await phone.sees(/^2小时前/)
  await phone.open('/pages/star/anony/detail?id=3001')
  await phone.front.getByLabel('更多').tap()
  await phone.tap('删除帖子')
  await phone.tap('确定')
  await phone.sees('删除成功')
  await friend.open('/pages/star/anony/detail?id=3001')
  await friend.sees('该帖子不存在或已删除')
})

test('a like given before the sign-in counts after it, and the user can then delete their own post', async ({
  phone,
}) => {
  await phone.open('/pages/star/anony/detail?id=3008')
  const acts = phone.front.getByLabel('点赞或评论')
  await acts.tap()
  await phone.tap('点赞')
  await phone.typeSignIn('13800000001')
  await phone.isOn('pages/star/anony/detail')
  await acts.tap()
  await phone.sees('取消')
  await phone.front.getByLabel('更多').tap()
  await phone.sees('删除帖子')
})

test('a user can rename a persona, but not to a name that is taken', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/anonymous')
  await phone.tap('月亮背面的人')
  const name = phone.front.getByPlaceholder('请输入昵称')
  await name.fill('')
  await phone.tap('确认')
  await phone.sees('请输入昵称')
  await name.fill('一只栗子')
  await phone.tap('确认')
  await phone.sees('昵称已被使用,请更换')
  await name.fill('夜航船')
  await phone.tap('确认')
  await phone.sees('编进成功')
  await phone.open('/pages/star/anony/detail?id=3001')
  await phone.sees('夜航船')
})

test('a persona that was renamed on another phone speaks under its new name', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/index')
  await phone.front.getByRole('article').first().locator('.text').tap()
  await phone.isOn('pages/star/anony/detail')
  await phone.front.getByRole('textbox').fill('我在现场')
  await expect(speaker(phone, '月亮背面的人')).toBeVisible()

  const other = await phoneOf('13800000001')
  await other.open('/pages/star/anony/anonymous')
  await other.tap('月亮背面的人')
  await other.front.getByPlaceholder('请输入昵称').fill('夜航船')
  await other.tap('确认')
  await other.sees('编进成功')

  await phone.tap('发布')
  await phone.sees('请选择发言身份')
  await expect(speaker(phone, '夜航船')).toBeVisible()
  await phone.tap('发布')
  await expect(phone.front.getByText('：我在现场')).toContainText('夜航船')
})
