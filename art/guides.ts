/*
 * Builds tall SVG pictures out of layered strings. The scene functions pass their parts to
 * `guide`, which puts them over a gradient and two pale discs; the splash screen brings its own
 * background. Later parts cover earlier ones, so the order of arguments is the stacking order.
 * Most parts are placed by offsets from the shared centre (X, Y), and nothing is drawn until an
 * exported function is called.
 */
import { palettes, type Palette } from './artwork'
import { coin, mark, name } from './brand'
import { box, card, disc, emoji, shadow, svg, symbol, turned, type Gradient } from './shapes'

/**
 * Full-screen pictures: the splash screen and the five steps of the first start. All scenes share one centre. The
 * background fades to white below them, where the app writes its captions.
 */

const WIDTH = 1125
const HEIGHT = 2436
const X = WIDTH / 2
const Y = 1040

const GREY = '#eceef3'

function guide(palette: Palette, ...scene: string[]): string {
  // The second colour goes to the top and the first to 42 % of the height, about 1023, which is
  // close to Y. White is reached at 76 %, about 1851, so a scene should end above that.
  const [from, to] = palettes[palette]
  return svg(
    WIDTH,
    HEIGHT,
    `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${to}"/><stop offset=".42" stop-color="${from}"/><stop offset=".76" stop-color="#fff"/></linearGradient>`,
    box(0, 0, WIDTH, HEIGHT, 0, 'url(#sky)'),
    disc(X, Y, 640, '#fff', 0.16),
    disc(X, Y, 470, '#fff', 0.26),
    ...scene,
  )
}

/** Draws a member of the community: an animal on a coloured disc with a white rim. */
function friend(animal: string, x: number, y: number, radius: number, palette: Palette): string {
  // (x, y) is the centre, but `shadow` takes a corner, hence the subtraction. The inner disc
  // leaves a tenth of the radius as the rim: 11 for a radius of 110.
  return (
    shadow(x - radius, y - radius, radius * 2, radius * 2, radius) +
    disc(x, y, radius, '#fff') +
    disc(x, y, radius * 0.9, palettes[palette]) +
    emoji(animal, x, y, radius * 1.25)
  )
}

/**
 * Unlike in `friend`, (x, y) is the top left corner here.
 */
function tile(name: string, x: number, y: number, size: number, palette: Palette): string {
  return (
    box(x, y, size, size, size * 0.12, palettes[palette]) +
    emoji(name, x + size / 2, y + size / 2, size * 0.6)
  )
}

/**
 * The friends sit about 390 from the centre, on the dotted circle: the cat's offsets of 250 and
 * 300 give 390.5. The circle comes first so that they cover it. Change its radius and their
 * offsets together.
 */
const community = () =>
  guide(
    'blush',
    `<circle cx="${X}" cy="${Y}" r="390" fill="none" stroke="#fff" stroke-width="5" stroke-dasharray="2 20" stroke-linecap="round"/>`,
    shadow(X - 215, Y - 215, 430, 430, 215),
    disc(X, Y, 215, '#fff'),
    mark(X, Y + 4, 330, '#ffd300', '#f0a800'),
    friend('cat-face', X - 250, Y - 300, 104, 'sky'),
    friend('panda', X + 268, Y - 284, 92, 'mint'),
    friend('rabbit-face', X + 386, Y + 56, 112, 'honey'),
    friend('fox', X + 190, Y + 342, 96, 'lilac'),
    friend('bear', X - 180, Y + 348, 110, 'peach'),
    friend('koala', X - 388, Y + 44, 90, 'blush'),
    emoji('red-heart', X + 20, Y - 402, 88, -8),
    emoji('speech-balloon', X + 400, Y - 130, 84),
    emoji('sparkles', X - 410, Y - 150, 84),
  )

/**
 * The two posts are drawn before the card, which hides their top 40 units. The dog and the penguin
 * come later and cover their lower ends.
 */
const support = () =>
  guide(
    'honey',
    emoji('balloon', X - 398, Y - 330, 170, -8),
    emoji('balloon', X + 404, Y - 400, 130, 10),
    box(X - 190, Y + 150, 26, 240, 6, '#8d8aa0'),
    box(X + 164, Y + 150, 26, 240, 6, '#8d8aa0'),
    card(X - 370, Y - 300, 740, 490, 44),
    box(X - 342, Y - 272, 684, 434, 28, palettes.lilac),
    disc(X, Y - 55, 190, '#fff', 0.28),
    emoji('birthday-cake', X, Y - 62, 290),
    emoji('sparkles', X - 236, Y - 168, 96),
    emoji('glowing-star', X + 238, Y - 160, 92, 12),
    emoji('party-popper', X - 240, Y + 64, 110),
    emoji('bouquet', X + 240, Y + 60, 116),
    friend('hamster', X - 330, Y + 372, 80, 'sky'),
    friend('dog-face', X - 166, Y + 400, 88, 'mint'),
    friend('cat-face', X + 4, Y + 380, 94, 'peach'),
    friend('penguin', X + 176, Y + 402, 86, 'blush'),
    friend('frog', X + 336, Y + 374, 80, 'lilac'),
  )

/**
 * `y` is the middle of the row. The amount is aligned right, so it always ends at X + 270, like
 * the progress bar in `funding`. The two bars stay apart only while `length` and `amount` add up
 * to less than 450.
 */
function entry(y: number, length: number, amount: number): string {
  return (
    disc(X - 236, y, 30, '#e3f6ec') +
    symbol('check-bold', X - 236, y, 34, '#18a66a') +
    box(X - 180, y - 13, length, 26, 13, GREY) +
    box(X + 270 - amount, y - 13, amount, 26, 13, '#ffd3cf')
  )
}

/**
 * The sheet and everything on it turn together around the centre, so their offsets are those of an
 * upright sheet. The progress bar is two boxes from the same corner: 390 of 540, or 72 %.
 */
const funding = () =>
  guide(
    'mint',
    coin(X - 396, Y - 330, 150, -12),
    coin(X + 410, Y - 250, 110, 14),
    emoji('sparkles', X + 300, Y - 440, 90),
    turned(
      -4,
      X,
      Y,
      card(X - 330, Y - 390, 660, 780, 52),
      tile('sunflower', X - 270, Y - 330, 170, 'honey'),
      box(X - 70, Y - 312, 300, 34, 17, '#d9dce6'),
      box(X - 70, Y - 252, 210, 26, 13, GREY),
      box(X - 70, Y - 204, 130, 26, 13, GREY),
      box(X - 270, Y - 108, 540, 36, 18, GREY),
      box(X - 270, Y - 108, 390, 36, 18, ['#ffe46b', '#ffd300']),
      entry(Y + 10, 230, 100),
      entry(Y + 110, 180, 130),
      entry(Y + 210, 260, 80),
      entry(Y + 310, 150, 110),
    ),
    emoji('magnifying-glass-tilted-left', X + 290, Y + 280, 330),
    emoji('shield', X - 360, Y + 330, 190, -6),
  )

function ware(name: string, x: number, y: number, palette: Palette): string {
  return (
    card(x, y, 330, 420, 40) +
    tile(name, x + 24, y + 24, 282, palette) +
    box(x + 28, y + 330, 190, 22, 11, '#d9dce6') +
    box(x + 28, y + 370, 96, 24, 12, '#ffb9b3')
  )
}

/**
 * The right column hangs 80 lower than the left one. Cards are 420 high and 460 apart, which
 * leaves gaps of 40.
 */
const market = () =>
  guide(
    'sky',
    emoji('sparkles', X + 420, Y - 470, 96),
    ware('teddy-bear', X - 362, Y - 480, 'lilac'),
    ware('headphone', X + 32, Y - 400, 'honey'),
    ware('t-shirt', X - 362, Y - 20, 'peach'),
    ware('framed-picture', X + 32, Y + 60, 'mint'),
    emoji('shopping-bags', X - 10, Y + 420, 300),
    emoji('red-heart', X - 410, Y + 440, 90, -12),
  )

/** Draws one of the fanned-out cards. Its emoji moves to the side that the other cards leave visible. */
function bankCard(turn: number, picture: string, colors: Gradient): string {
  // The pivot lies 260 below the card's lower edge, so the cards spread like a fan. With a turn of
  // 17 the emoji moves 119 to the right and is turned back by 17, which keeps it upright.
  return turned(
    turn,
    X,
    Y + 520,
    shadow(X - 230, Y - 400, 460, 660, 48),
    box(X - 230, Y - 400, 460, 660, 48, colors),
    box(X - 204, Y - 374, 408, 608, 30, '#fff', 0.2),
    emoji(picture, X + turn * 7, Y - 190, turn ? 130 : 230, -turn),
  )
}

/**
 * The middle card must follow the two turned ones to lie on top. The coin's centre is on that
 * card's lower edge, and its shadow is a circle of the same size.
 */
const wallet = () =>
  guide(
    'lilac',
    bankCard(-17, 'ticket', palettes.sky),
    bankCard(17, 'wrapped-gift', palettes.mint),
    bankCard(0, 'crown', ['#ffb3a0', '#ff8fa8']),
    shadow(X - 200, Y + 60, 400, 400, 200),
    coin(X, Y + 260, 400),
    emoji('sparkles', X - 400, Y - 440, 110),
    emoji('sparkles', X + 410, Y + 330, 120),
    coin(X - 370, Y + 360, 120, -14),
  )

export const guides = [community, support, funding, market, wallet]

export const splash = () =>
  svg(
    WIDTH,
    HEIGHT,
    `<linearGradient id="sun" x2="0" y2="1"><stop stop-color="#ffe98f"/><stop offset="1" stop-color="#ffcb0a"/></linearGradient>`,
    box(0, 0, WIDTH, HEIGHT, 0, 'url(#sun)'),
    disc(X, Y, 760, '#fff', 0.14),
    disc(X, Y, 540, '#fff', 0.18),
    disc(X, Y, 340, '#fff', 0.24),
    mark(X, Y, 440),
    name(X, Y + 480, 120),
  )
