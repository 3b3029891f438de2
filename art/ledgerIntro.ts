/*
 * Stacks a title area and one card per entry of `POINTS` into a single SVG. Positions follow from
 * the entry's index, while the total height is fixed.
 */
import { palettes, type Palette } from './artwork'
import { box, card, disc, emoji, svg } from './shapes'

/** Explains the benefits of a fan station's ledger: one long picture with text. */

const WIDTH = 750
/**
 * This is real text, not paths, so whatever renders the SVG needs a font with Chinese characters.
 */
const FONT = 'font-family="system-ui,PingFang SC,Noto Sans CJK SC,sans-serif"'

/**
 * `y` is the baseline. Text is inserted as is and doesn't wrap, so it must be free of `&` and `<`
 * and short enough for its card.
 */
const words = (text: string, x: number, y: number, size: number, color = '#54545d', weight = 400) =>
  `<text x="${x}" y="${y}" ${FONT} font-size="${size}" font-weight="${weight}" fill="${color}">${text}</text>`

const INK = '#26262b'
const POINTS: [picture: string, palette: Palette, title: string, ...lines: string[]][] = [
  ['memo', 'honey', '每一笔都写下来', '收入、支出、项目、时间和经手人', '票据照片跟着账目走'],
  ['bar-chart', 'sky', '钱去了哪里，一眼看懂', '剩余金额随时更新', '按项目、按日期看图表'],
  [
    'speech-balloon',
    'mint',
    '有疑问，当面问',
    '支持者可以在每笔账目下留言',
    '站长和管理员公开回复',
  ],
  [
    'locked',
    'lilac',
    '给谁看，站子说了算',
    '完全公开，或只给受邀的监督人',
    '邀请链接可以限次数、限时间',
  ],
  ['card-file-box', 'peach', '旧账也能搬进来', '下载表格，填好后在电脑上传', '有错会指出是哪一行'],
]
/**
 * The first card starts 120 above the end of the yellow header, which is 620 high, and so overlaps
 * it.
 */
const TOP = 500
const STEP = 325

/**
 * The fifth card ends at 500 + 4 × 325 + 280 = 2080. A sixth would end at 2405, so it needs a
 * larger height.
 */
const HEIGHT = 2200

export const ledgerIntro = () =>
  svg(
    WIDTH,
    HEIGHT,
    box(0, 0, WIDTH, HEIGHT, 0, '#fff5c7'),
    box(0, 0, WIDTH, 620, 0, ['#ffe98f', '#ffcb0a']),
    disc(640, 120, 220, '#fff', 0.2),
    emoji('ledger', 590, 240, 210, 8),
    words('应援记账', 56, 210, 76, INK, 700),
    words('让每一份心意，都有账可查', 56, 280, 32, INK),
    words('由粉丝站记录，由支持者监督', 56, 332, 28),
    ...POINTS.map(([picture, palette, title, ...lines], index) => {
      const y = TOP + index * STEP
      return [
        card(40, y, WIDTH - 80, STEP - 45, 36),
        disc(150, y + 140, 76, palettes[palette]),
        emoji(picture, 150, y + 140, 92),
        words(title, 262, y + 108, 34, INK, 600),
        ...lines.map((line, row) => words(line, 262, y + 162 + row * 44, 26)),
      ].join('')
    }),
  )
