interface Grade {
  /** Names the picture of the badge. */
  badge: string
  credit: string
}

/** The grades of a fan station, the lowest first: each is a fifth of the scale. */
export const STATION_GRADES: readonly Grade[] = [
  { badge: 'd', credit: '较差' },
  { badge: 'c', credit: '中等' },
  { badge: 'b', credit: '良好' },
  { badge: 'a', credit: '优秀' },
  { badge: 's', credit: '极好' },
]

const FIFTH = 200
const TOP = 800

/** The grade of a station by its score of at most 1000. Only the highest begins right at its bound. */
export function stationGrade(score?: number | string): Grade {
  const points = Number(score) || 0
  const place = points >= TOP ? 4 : Math.max(Math.ceil(points / FIFTH) - 1, 0)
  return STATION_GRADES[place]!
}
