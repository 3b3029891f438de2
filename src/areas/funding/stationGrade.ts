interface Grade {
  /** Names the picture of the badge. */
  badge: string
  credit: string
}

const GRADES: readonly [isReached: (score: number) => boolean, grade: Grade][] = [
  [(score) => score >= 800, { badge: 's', credit: '极好' }],
  [(score) => score > 600, { badge: 'a', credit: '优秀' }],
  [(score) => score > 400, { badge: 'b', credit: '良好' }],
  [(score) => score > 200, { badge: 'c', credit: '中等' }],
]

/** The grade of a fan station by its score, as its badge and in words. */
export const stationGrade = (score?: number | string): Grade =>
  GRADES.find(([isReached]) => isReached(Number(score) || 0))?.[1] ?? { badge: 'd', credit: '较差' }
