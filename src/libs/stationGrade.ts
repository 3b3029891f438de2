interface Grade {
  /** Name of the badge's picture. */
  badge: string
  credit: string
}

/** Grades of a fan station, lowest first. Each covers a fifth of the scale. */
export const STATION_GRADES: readonly Grade[] = [
  { badge: 'd', credit: '较差' },
  { badge: 'c', credit: '中等' },
  { badge: 'b', credit: '良好' },
  { badge: 'a', credit: '优秀' },
  { badge: 's', credit: '极好' },
]

const FIFTH = 200
const TOP = 800

/**
 * Returns the grade for a station's score (0 to 1000). A score on the boundary of two grades gets the lower one, but
 * 800 already gets the highest.
 */
export function stationGrade(score = 0): Grade {
  const place = score >= TOP ? 4 : Math.max(Math.ceil(score / FIFTH) - 1, 0)
  return STATION_GRADES[place]!
}
