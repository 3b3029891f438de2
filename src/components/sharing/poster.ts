import { create } from 'qrcode'
import { drawPicture, readPicture } from '@/platform/canvas'

/** Content of a poster: picture, title and price of a page, and a QR code with its link. */
export interface Poster {
  title: string
  /** Price, or the text shown in its place. */
  price: string
  label: string
  /** Text at the right end of the price line. */
  note: string
  link: string
  picture: string
  /** Picture of the character at the bottom. */
  figure: string
}

const GROUND = '/static/v5/image/background/sharebg.png'
const LOGO = '/static/official/image/logo.png'
const FONT = "system-ui, 'PingFang SC', 'Noto Sans CJK SC', sans-serif"

/** Width of the poster. All other lengths refer to it. */
const WIDTH = 750
const MARGIN = 42
const INNER = WIDTH - 2 * MARGIN
const CODE = 212
/** Pixels per unit. Keeps texts and the QR code sharp. */
const SHARPNESS = 2

type Pen = CanvasRenderingContext2D

/** Fills a frame with a picture, cropping it if needed. */
function cover(
  pen: Pen,
  picture: HTMLImageElement,
  frame: [x: number, y: number, w: number, h: number],
) {
  const [x, y, width, height] = frame
  const { naturalWidth, naturalHeight } = picture
  const scale = Math.max(width / naturalWidth, height / naturalHeight)
  const [w, h] = [width / scale, height / scale]
  pen.save()
  pen.beginPath()
  pen.roundRect(x, y, width, height, 12)
  pen.clip()
  pen.drawImage(picture, (naturalWidth - w) / 2, (naturalHeight - h) / 2, w, h, x, y, width, height)
  pen.restore()
}

/** Shortens a text to the available width. */
function shorten(pen: Pen, text: string, room: number): string {
  if (pen.measureText(text).width <= room) return text
  const letters = [...text]
  while (letters.length && pen.measureText(`${letters.join('')}…`).width > room) letters.pop()
  return `${letters.join('')}…`
}

interface Line {
  size: number
  color: string
  /** Start of the text, or its end if it is right-aligned. */
  x: number
  y: number
  room: number
}

function write(pen: Pen, text: string, { size, color, x, y, room }: Line) {
  pen.font = `${size}px ${FONT}`
  pen.fillStyle = color
  pen.fillText(shorten(pen, text, room), x, y)
}

/** Draws the QR code of a link with the logo in the middle. The error correction makes up for the covered part. */
function drawCode(pen: Pen, link: string, logo: HTMLImageElement, x: number, y: number) {
  const { size, data } = create(link, { errorCorrectionLevel: 'H' }).modules
  const dot = CODE / size
  pen.fillStyle = '#000'
  data.forEach((dark, index) => {
    // The squares overlap slightly. Otherwise thin gaps would be visible between them.
    if (dark)
      pen.fillRect(
        x + (index % size) * dot,
        y + Math.floor(index / size) * dot,
        dot + 0.2,
        dot + 0.2,
      )
  })
  const middle = CODE / 5
  pen.drawImage(logo, x + (CODE - middle) / 2, y + (CODE - middle) / 2, middle, middle)
}

/** Draws a poster and returns the path of its file. */
export async function drawPoster(poster: Poster): Promise<string> {
  const [ground, logo, picture, figure] = await Promise.all(
    [GROUND, LOGO, poster.picture, poster.figure].map(readPicture),
  )
  const height = (ground!.naturalHeight / ground!.naturalWidth) * WIDTH
  const { path } = await drawPicture(WIDTH, height, SHARPNESS, (pen) => {
    const titleLine = (INNER * 2) / 3 + 96 + MARGIN
    const priceLine = titleLine + 1.2 * MARGIN
    const priceStart = MARGIN + 24 * poster.label.length
    pen.drawImage(ground!, 0, 0, WIDTH, height)
    cover(pen, picture!, [MARGIN, 96, INNER, (INNER * 2) / 3 - 2])
    pen.drawImage(figure!, MARGIN, height - 160, 155, 200)
    drawCode(pen, poster.link, logo!, (WIDTH - CODE) / 2, 731)

    pen.textBaseline = 'middle'
    const title = { size: 32, color: '#000', x: MARGIN, y: titleLine, room: INNER }
    const label = { ...title, size: 24, y: priceLine }
    write(pen, poster.title, title)
    write(pen, poster.label, label)
    write(pen, poster.price, { ...label, color: '#d42c25', x: priceStart, room: INNER * 0.55 })
    pen.textAlign = 'right'
    write(pen, poster.note, { ...label, color: '#6b6b76', x: WIDTH - MARGIN, room: INNER * 0.3 })
  })
  return path
}
