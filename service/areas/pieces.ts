import { area, number, page, refuse } from '../area'
import { art } from '../db'

const PICTURES = ['sunflower', 'guitar', 'teddy-bear', 'metro', 'studio-microphone', 'panda']
const TITLES = [
  '演唱会限定小熊，只拆封看过',
  '人民广场站 12 封灯箱',
  '第一次画吉他，给今天的舞台',
  '后援会海报',
]

/** Rows for the page that shows the shared pieces: as many as it asks for, or a refusal. */
area({
  '/pieces/rows': ({ body }) => {
    if (body.refused) refuse('')
    const rows = Array.from({ length: number(body.total) }, (_, index) => ({
      id: index + 1,
      title: TITLES[index % TITLES.length]!,
      price: 49 + index,
      ads: art(PICTURES[index % PICTURES.length]!),
    }))
    return { list: page(rows, body) }
  },
})
