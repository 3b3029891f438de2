import { expect, test, type Phone } from './phone'
import { tours, visit } from './visit'

/** Texts that may be on only one of the two phones, mostly because they need an additional field. */
const OPTIONAL: Record<string, RegExp> = {
  // Each phone lets this number grow at random.
  'activity/alipay_free': /^已有\d+人参与$/,
  // The link to a donor's home page needs the user id.
  'activity/petfood/rank': /的主页$/,
  // The number of bought services is additional.
  'skill/order': /^购买数量：/,
  // Names of talent shows, for screen readers. The pictures show them, too.
  'star/starshow/index': /^(星河练习生|夏日新声|舞台之上|逐光少年)$/,
}

const HINT = `If the remote service sends the new field, add it to service/contract/. If only the local service does,
make it optional in the type, add it to the table in CONTRIBUTING.md, and allow its text in OPTIONAL above.`

/** The browser leaves out rows below the screen, which `innerText` would then omit. */
function layOutAllRows() {
  const style = new CSSStyleSheet()
  style.replaceSync('* { content-visibility: visible !important }')
  document.adoptedStyleSheets.push(style)
}

/** Returns the texts of a page and the values of its fields, without count-downs and moving comments. */
async function readLines(front: Element): Promise<string[]> {
  // A list loads more rows as long as its end is in sight, so both phones reach the same one.
  for (const end of front.querySelectorAll('.van-list')) end.scrollIntoView()
  // Charts are drawn in the next frame.
  for (const _ of [1, 2]) await new Promise(requestAnimationFrame)
  for (const moving of front.querySelectorAll<HTMLElement>('[role=timer], .strip')) {
    moving.style.display = 'none'
  }
  const fields = [...front.querySelectorAll<HTMLInputElement>('input, textarea, button, a')]
    .filter((field) => field.checkVisibility())
    .map(({ ariaLabel, placeholder, value, disabled }) =>
      [ariaLabel ?? placeholder, value, disabled && '(disabled)'].filter(Boolean).join(' '),
    )
  return [...(front as HTMLElement).innerText.split('\n'), ...fields].map((line) => line.trim())
}

/** Times, order numbers and generated codes, which are different in each service. */
const CHANGING =
  /(\d+-)*\d+ \d\d:\d\d|\d\d:\d\d(:\d\d)?|\d+(分钟|小时|天)前|昨天|刚刚|\d{15,}|【\w+】/g

async function read({ front }: Phone): Promise<string[]> {
  await expect(front.locator('[aria-busy=true]')).toHaveCount(0)
  return (await front.evaluate(readLines)).map((line) => line.replace(CHANGING, '…'))
}

for (const [index, { user, pages }] of tours.entries()) {
  test(`pages show the same with only the fields of the contract, part ${index + 1}`, async ({
    phoneOf,
    service,
    otherService,
  }) => {
    await otherService.operate('records', '恢复')
    await otherService.beStrict()
    const open = async (at: typeof service) => {
      await at.operate('stations', '设为理事站', { id: 801 })
      const phone = await phoneOf(user, at)
      await phone.page.addInitScript(layOutAllRows)
      await phone.open()
      return phone
    }
    const [usual, strict] = await Promise.all([open(service), open(otherService)])

    const differences: Record<string, object> = {}
    for (const path of pages) {
      await Promise.all([visit(usual, path), visit(strict, path)])
      const compare = async () => {
        const [all, agreed] = await Promise.all([read(usual), read(strict)])
        const without = (lines: string[], others: string[]) =>
          lines.filter((line) => !others.includes(line) && !OPTIONAL[path]?.test(line))
        const [missing, added] = [without(all, agreed), without(agreed, all)]
        if (missing.length || added.length) differences[path] = { missing, added }
        else delete differences[path]
        return path in differences
      }
      // One of the two phones may be much slower on a busy machine. After a difference the test has failed, and the
      // other pages must fit into its time.
      const timeout = Object.keys(differences).length ? 5000 : 30_000
      await expect
        .poll(compare, { timeout })
        .toBe(false)
        .catch(() => {})
    }
    expect(differences, HINT).toEqual({})
  })
}
