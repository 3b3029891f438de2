/*
 * Answers the app's requests about stars in talent shows by joining the star records with their
 * figures and shows. Handlers for a single star look it up through `starOf`, while the graded and
 * ranked lists are cut to a page. Ranking and statistics share `measureIn`, which refuses an
 * unknown measure before any figures are read.
 */
import type { Measure, RankedStation } from '@/areas/starshow/starshowSrv'
import { area, number, page, refuse, type Body } from '../../core/area'
import { art } from '../../core/db'
import { addToHome } from '../home/homeData'
import { starOf } from '../star/stars'
import { stationsOfStar } from '../station/stations'
import { figuresOf, monthlyOf, rankedStars, starsOfGrade, statsOf } from './figures'
import { talentShows } from './shows'

const measureIn = ({ lptype }: Body): Measure => {
  const measure = number(lptype)
  return measure === 1 || measure === 2 || measure === 3 ? measure : refuse('没有这项数据')
}

/** Stations without a page in the app come last. */
function sitesOf({ id, star }: { id: number; star: string }): RankedStation[] {
  const own = stationsOfStar(id).map(({ userid, avatar, name }) => ({ userid, avatar, name }))
  const club = { userid: 0, avatar: art('megaphone'), name: `${star}粉丝联盟` }
  // The club entry has userid 0 and is left out when the star id is divisible by 4: star 8 gets
  // only its own stations, star 9 gets the club as well.
  return id % 4 ? [...own, club] : own
}

addToHome(() => ({ starShowData: talentShows() }))

area({
  '/activity/stars': () => ({ tags: talentShows() }),
  '/activity/stars/detail': ({ body }) => ({ star: figuresOf(starOf(body.starid).id) }),
  '/activity/stars/groupby': ({ body }) => ({
    lstars: page(starsOfGrade(number(body.lvtype)), body),
  }),
  '/activity/stars/rank': ({ body }) => ({ list: page(rankedStars(measureIn(body)), body) }),
  '/activity/stars/stats': ({ body }) => ({
    list: statsOf(starOf(body.starid).id, measureIn(body), number(body.limit)),
  }),
  '/activity/stars/monthly': ({ body }) =>
    monthlyOf(starOf(body.starid).id, number(body.ostype), number(body.limit)) ??
    refuse('没有这项数据'),
  '/activity/stars/sites': ({ body }) => ({ list: sitesOf(starOf(body.starid)) }),
})
