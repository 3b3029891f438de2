import { expect, test, type Phone, type Service } from './phone'

const sheet = (phone: Phone) => phone.front.getByRole('dialog').last()

/** Chooses one piece of the first item and continues to the payment. */
async function chooseOne(phone: Phone) {
  await phone.tap('立刻购买')
  await sheet(phone).locator('.van-stepper__plus').tap()
  await sheet(phone).getByText('结算').tap()
}

const ways: {
  what: string
  /** Matches the item's row on the operator page. */
  ware: RegExp
  choose: (phone: Phone, service: Service) => Promise<unknown>
  before: string
  now: string
}[] = [
  {
    what: 'goods of the mall',
    ware: /^向日葵 ¥/,
    async choose(phone) {
      await phone.open('/pages/mall/detail?id=1')
      await chooseOne(phone)
    },
    before: '15.90',
    now: '20.85',
  },
  {
    what: 'goods of a funding project',
    ware: /^礼包 A：手幅/,
    async choose(phone) {
      await phone.open('/pages/idols/detail?id=1')
      await chooseOne(phone)
      await phone.isOn('pages/mine/payment/idols')
      await phone.front.getByPlaceholder('必填备注').fill('小满')
    },
    before: '59',
    now: '88.50',
  },
  {
    what: 'a placement',
    ware: /^天河路 候车亭灯箱 ¥/,
    async choose(phone, service) {
      const shop = await service.desk('resources')
      const { id } = shop.find(({ text }) => text.includes('天河路 候车亭灯箱'))!
      await phone.open('/pages/resource/index')
      await phone.page.evaluate((id) => {
        const entry = {
          id,
          title: '灯箱',
          price: 1,
          nums: 2,
          days: 3,
          reserve: '2099/05/01~2099/05/03',
        }
        localStorage.setItem('dzShopping', JSON.stringify([entry]))
      }, id)
      await phone.open('/pages/resource/cart')
      await phone.tap('全选')
      await phone.tap('结算')
    },
    before: '588',
    now: '882',
  },
  {
    what: 'a charity project with a fee',
    ware: /^山区图书角 ¥/,
    async choose(phone) {
      await phone.open('/pages/benefit/detail?id=8')
      await phone.tap('公益捐赠')
      await sheet(phone).getByRole('spinbutton').fill('3')
      await phone.tap('确定')
      await phone.tap('支付宝')
      await sheet(phone).getByLabel('关联明星').tap()
      await phone.tap('林夏')
      await phone.tap('确认')
      await phone.fill({ 邮箱地址: 'xiaoman@zelvo.example' })
    },
    before: '60.36',
    now: '90.54',
  },
  {
    what: 'custom merchandise',
    ware: /^镭射小卡 5张 ¥/,
    async choose(phone) {
      await phone.open('/pages/market/custom?spuid=5')
      await phone.front.getByPlaceholder('请填写数量').fill('2')
      await phone.tap('加入购物车')
      await phone.front.getByRole('button', { name: '购物车 1' }).tap()
      await phone.tap('全选')
      await phone.tap('结算')
    },
    before: '12',
    now: '18',
  },
  {
    what: 'a service',
    ware: /^路透图精修 ¥/,
    async choose(phone) {
      await phone.open(`/pages/skill/list?s=${encodeURIComponent('路透图精修')}`)
      await phone.front.getByRole('button', { name: /¥/ }).tap()
      await phone.tap('立刻预约')
      await sheet(phone).locator('.van-stepper__plus').tap()
      await sheet(phone).getByText('结算').tap()
      await sheet(phone).getByRole('textbox').fill('九张，今晚要')
    },
    before: '39',
    now: '58.50',
  },
]

async function raisePrice(service: Service, ware: RegExp) {
  const { id } = (await service.desk('prices')).find(({ text }) => ware.test(text))!
  await service.operate('prices', '涨价', { id: String(id) })
}

for (const { what, ware, choose, before, now } of ways) {
  test(`a user who is about to pay for ${what} has to confirm a changed price`, async ({
    phone,
    service,
  }) => {
    await phone.signIn()
    await choose(phone, service)
    const pay = phone.front.getByRole('button', { name: /^(立即|确认)支付$/ })
    // A cart reloads its prices before it opens the payment.
    await pay.waitFor()
    await expect(phone.front).toContainText(`¥${before}`)
    await raisePrice(service, ware)
    await pay.tap()
    await phone.sees('价格有变动，请确认后重新付款')
    await expect(phone.front).toContainText(`¥${now}`)
    await pay.tap()
    await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toContainText(now)
  })
}

test('a buyer who has cancelled a payment from the cart can confirm a changed price', async ({
  phone,
  service,
}) => {
  const { ware, choose, now } = ways.find(({ what }) => what === 'a placement')!
  await phone.signIn()
  await choose(phone, service)
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  await raisePrice(service, ware)
  await phone.tap('立即支付')
  await phone.sees('价格有变动，请确认后重新付款')
  await expect(sheet(phone)).toContainText(`¥${now}`)
  await phone.tap('立即支付')
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toContainText(now)
})

test('a buyer cannot pay before the shipping fee to a remote province is known', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000002')
  const find = await phone.loseService('**/config')
  await phone.page.goto(`${service.url}/#/pages/mall/detail?id=1`)
  await phone.isOn('pages/request-failed')
  await phone.goBack()
  await phone.isOn('pages/mall/detail')
  await chooseOne(phone)
  await phone.tap('立即支付')
  await phone.sees('目前网络拥堵,请重试哟!')
  find()
  await phone.tap('立即支付')
  await phone.sees('价格有变动，请确认后重新付款')
  await expect(sheet(phone)).toContainText('¥24.90')
})

test('a service that its shop has removed cannot be bought, nor is another one sold instead', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open(`/pages/skill/list?s=${encodeURIComponent('生日海报设计')}`)
  await phone.front.getByRole('button', { name: /¥/ }).tap()
  await phone.tap(/^技能评分/)
  await phone.isOn('pages/skill/detail')
  await phone.tap('立刻预约')
  await sheet(phone).getByRole('button', { name: '生日海报设计' }).tap()
  await sheet(phone).getByLabel('增加购买数量').tap()
  await phone.tap('结算')
  await sheet(phone).getByRole('textbox').fill('和去年一样')

  const shop = await phoneOf('13800000003')
  await shop.open('/pages/skill/apply')
  await expect(shop.front.getByLabel('技能服务').nth(1)).toHaveValue('生日海报设计')
  await shop.front.getByLabel('删除服务').nth(1).tap()
  await shop.tap('重选编辑')
  await shop.sees('技能服务发布成功')

  await phone.tap('立即支付')
  await phone.sees('「生日海报设计」已下架')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  // The page of the service is still open below.
  await phone.goBack()
  await expect(phone.front.getByRole('button', { name: '未上架' })).toBeDisabled()
})

test('the checkout closes if the goods have sold out, and the page shows the current stock', async ({
  phone,
  phoneOf,
}) => {
  const choose = async (buyer: Phone, pieces: number) => {
    await buyer.open('/pages/mall/detail?id=1')
    await buyer.tap('立刻购买')
    await buyer.tap(/绝版月亮/)
    for (let piece = 0; piece < pieces; piece++) {
      await sheet(buyer).locator('.van-stepper__plus').tap()
    }
    await buyer.tap('结算')
    // The shipping fee to a remote province is known only after all requests have finished.
    await buyer.settles()
  }
  await phone.signIn()
  await choose(phone, 1)
  const friend = await phoneOf('13800000002')
  await choose(friend, 5)
  await friend.tap('立即支付')
  await friend.pay('完成')
  await friend.isOn('pages/paysuccess')

  await phone.tap('立即支付')
  await phone.sees('「绝版月亮」库存不足')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await phone.tap('立刻购买')
  await phone.tap(/绝版月亮/)
  await phone.sees('库存：0')
})

test('an amount that begins with a decimal point keeps the form', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/market/apply')
  await phone.fill({ 标题: '巡演卫衣' })
  await phone.tap('开个价')
  await sheet(phone).getByPlaceholder('0.00').pressSequentially('.5')
  await phone.sees('现价:¥0.50')
  await phone.goBack()
  await expect(phone.front.getByLabel('标题')).toHaveValue('巡演卫衣')

  await phone.open('/pages/mine/wallet')
  await phone.tap('提现')
  await sheet(phone).getByLabel('提现金额').pressSequentially('.5')
  await phone.sees('需手续费¥0.01')
})
