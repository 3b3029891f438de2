import type { SplashStar, StarVideo } from '@/areas/home/homeRecords'
import { setTabIcon } from '@/platform/tabBar'
import { APIPATH } from '@/libs/config'
import { cachedReply } from '@/libs/cachedReply'
import { DAY, HOUR, loadQuietly, setFileAPIURL, type ApiReply } from '@/libs/core'
import { withLists } from '@/libs/numberedLists'
import { defineModule, type PagingArgs } from './defineModule'

export interface Named {
  name: string
  select?: boolean
}

/** A tile of a link grid on the home page. */
export interface HomeLink {
  name?: string
  ads: string
  link?: string
  /** Only a signed-in user may follow it. */
  islogin?: number | string
  /** The link is a tab page. */
  isindex?: number | string
  color?: string
}

export interface HomeGrid {
  left?: { img?: string }
  item?: HomeLink[]
}

export interface PictureSize {
  width: number
  height: number
}

/** Pictures and names that the service gives the boxes of the home page, in the place of the app's own. */
export interface BoxIcons {
  /** Of 正能量, 小讨论, 饭制作, 新锐介绍 and Kiv数据. */
  indexIcon?: string[]
  starShow?: { ads?: string; name?: string; indexpaty?: string }
  starInterview?: { ads?: string; name?: string; sizetime?: string }
  /** Beside the study groups and beside the stars of charity. */
  starPositive?: { ads?: string[] }
  /** Behind the day, and where a newcomer sends no picture. */
  GoodMorningSaid?: { stime?: string; avatar?: string }
}

/** The home data set: what the service puts on the home page. */
export interface HomeData {
  color?: { btn: string; font: string }
  /** Lies behind the title of the pane that is shown. */
  isselect?: string
  boxIcon?: BoxIcons
  toolset?: HomeGrid
  fansclub?: HomeGrid
  /** Non-zero: on iOS the charity entries are hidden. */
  ioscheck?: number
  hiddenModule?: Record<string, number>
  tabbar?: { noselect: string; select: string }[]
  starMedias?: { lsize?: PictureSize | string; [field: string]: unknown }[]
  items?: unknown
  [field: string]: unknown
}

export interface ServiceContact {
  name: string
  /** `qq:` and a number, or `wx:` and an id. */
  wx: string
  img?: string
}

/** What the head of a station can grant its administrators. */
export interface StationCatalogue {
  /** The names of the roles. */
  roler: string[]
  access: { title: string; list: { method: string; title: string; desc: string }[] }[]
}

export interface StarProfiles {
  occupation?: Named[]
  /** Names by the number that the profile of a star has; 0 is none. */
  constellation?: string[]
  ostype?: string[]
  /** HTML under the Alipay row of every payment. */
  alitipsv2?: string
  [field: string]: unknown
}

/** What the shops of the market have to tell. */
export interface MarketTerms {
  /** Names of the categories by their id; 0 stands for all. */
  category?: string[]
  /** Kinds of custom merchandise by their id. */
  tags?: Record<string, string>
  adsimg?: string
  /** Days after which goods count as received. */
  expdays?: number
}

type ConfigReply = ApiReply & {
  fileUrl?: string
  stars?: Omit<StarProfiles, 'occupation'> & { occupation?: (string | Named)[] }
  skill?: { tags?: string[] }
  market?: MarketTerms
  indexdatas?: unknown
}

/** A size that comes as JSON text; one that cannot be read is no size. */
function parseSize(text: unknown): PictureSize | undefined {
  if (typeof text !== 'string') return text as PictureSize | undefined
  try {
    return JSON.parse(text) as PictureSize
  } catch {
    return undefined
  }
}

/** The kind of contacts that somebody asked for last. */
let contactsAsked = 0

const firstState = {
  indexdatas: null as HomeData | null,
  /** Stands in front of relative picture paths. */
  imgSrc: import.meta.env.VITE_IMAGE_HOST as string,
  /** Account for payments by transfer. */
  alipay: import.meta.env.VITE_PAYEE as string,
  /** Couriers: the name that people choose, and its code. */
  express: {} as Record<string, string>,
  refunds: [] as { key: string; val: string }[],
  ratio: {} as {
    /** Fee of a withdrawal from the wallet, as a fraction of it. */
    wallet_ratio?: number
    /** How many have the guarantee. */
    security?: { joins: number }
    /** Coins can be gained, so people see theirs. */
    common_award?: unknown
    [field: string]: unknown
  },
  /** The parts of a score, by their number: their names and the most of each, for fans and for stations. */
  level: {} as { user?: string[]; umax?: number[]; site?: string[]; smax?: number[] },
  address: {} as {
    citys?: Record<string, string>
    /** Provinces to which postage costs more, by their keys. */
    remotecitys?: (string | number)[]
    [field: string]: unknown
  },
  /** Help and rule links by name. */
  hclinks: {} as Record<string, string>,
  stars: null as StarProfiles | null,
  /** Names of the categories of services and tasks, by their number; 0 is none. */
  skill: {} as { tags?: string[] },
  market: {} as MarketTerms,
  /** Names of the tags of the coin plaza, by their id. */
  sqtags: {} as Record<string, string>,
  /** The security questions that people can choose from; a question is known by its key here. */
  answer: { questions: [] as string[] },
  /** The rules of the councils that watch over fan stations. */
  sexplain: {} as { item?: { title: string; text: string }[] },
  isdjexam: 0,
  access: null as StationCatalogue | null,
  weixin: null as ServiceContact[] | null,
  /** Videos by their kind: wishes of stars are 2, films of fans 3. */
  starShow: { 1: [], 2: [], 3: [] } as Record<number, StarVideo[]>,
  starCoopen: [] as SplashStar[],
  /** Non-zero: no coins are sold on iOS. */
  ioscheck: 0 as unknown,
}

/** What the service tells every client: home data set, regions, fees, links, contacts. */
export const useConfigSrv = defineModule(
  'configSrv',
  () => structuredClone(firstState),
  {
    /** The full address of a picture: paths of the service lie on its image host. */
    imageUrl(path?: string): string {
      if (!path || /^(https?:|data:|blob:|\/static\/)/.test(path)) return path ?? ''
      return this.imgSrc + path
    },

    /** The name of a courier, by its code. */
    courierName(code?: string): string | undefined {
      return Object.keys(this.express).find((name) => this.express[name] === code)
    },

    /** Whether postage to a province costs more. Its key may arrive as text or as a number. */
    isRemote(citykey?: string | number): boolean {
      return !!this.address.remotecitys?.some((key) => String(key) === String(citykey))
    },

    /** Loads the home data set; from the cache, unless what stands there has proved to be out of date. */
    async loadIndex({ anew = false } = {}): Promise<boolean> {
      const reply = await cachedReply<{ datas: HomeData }>({
        path: APIPATH.index_dataset,
        body: { skey: 'zelvo_home' },
        lifetime: 600,
        anew,
      })
      if (!reply?.datas) return false
      const { tabbar, starMedias, ...datas } = reply.datas
      if (tabbar && tabbar.length > 4) {
        tabbar.forEach(({ noselect, select }, index) =>
          setTabIcon(index, this.imageUrl(noselect), this.imageUrl(select)),
        )
      }
      const medias = starMedias?.map((media) => ({ ...media, lsize: parseSize(media.lsize) }))
      this.initSet({ indexdatas: { ...datas, tabbar, starMedias: medias } })
      return true
    },

    /** Loads the general configuration, in the same way; every key of it becomes one of the state. */
    async loadConfig({ anew = false } = {}): Promise<boolean> {
      const reply = await cachedReply<ConfigReply>({
        path: APIPATH.tools_config,
        lifetime: 7200,
        usable: ({ indexdatas }) => !!indexdatas,
        anew,
      })
      if (!reply) return false
      setFileAPIURL(reply.fileUrl)
      // The home data set has a load of its own, which puts it into shape.
      const { indexdatas: _, ...config } = reply
      const stars = withLists(reply.stars ?? {}, 'occupation', 'constellation', 'ostype')
      const occupation = stars.occupation
        ?.filter(Boolean)
        .map((entry) => (typeof entry === 'string' ? { name: entry, select: false } : entry))
      const lists = {
        stars: reply.stars && { ...stars, occupation },
        skill: reply.skill && withLists(reply.skill, 'tags'),
        market: reply.market && withLists(reply.market, 'category'),
      }
      // Where the service has nothing to say, the app goes on with what it knows.
      const said = Object.entries({ ...config, ...lists }).filter(([, value]) => value != null)
      this.initSet(Object.fromEntries(said))
      return true
    },

    /** Waits for the configuration where a sum depends on it, and gives whether it is there. */
    async needConfig(): Promise<boolean> {
      return !!this.stars || !!(await loadQuietly(() => this.loadConfig())).found
    },

    /** Loads the catalogue of station permissions. */
    async loadSite() {
      const reply = await cachedReply<{ access: StationCatalogue }>({
        path: APIPATH.tools_station,
        lifetime: DAY,
      })
      if (reply?.access) this.initSet({ access: withLists(reply.access, 'roler') })
    },

    /** Loads the customer-service contacts of a kind, and gives them. The state has those asked for last. */
    async loadAirline(args: { ostype: number }): Promise<ServiceContact[]> {
      contactsAsked = args.ostype
      const reply = await cachedReply<{ list: ServiceContact[] }>({
        path: APIPATH.tools_airline,
        name: APIPATH.tools_airline + JSON.stringify(args),
        body: args,
        lifetime: HOUR,
        usable: ({ list }) => !!list?.length,
      })
      if (contactsAsked === args.ostype) this.initSet({ weixin: reply?.list ?? null })
      return reply?.list ?? []
    },

    /** Loads the videos of a kind. */
    loadStarShow(args: PagingArgs & { ostype: number }) {
      return this.loadRows(['starShow', args.ostype], APIPATH.index_starShow, args)
    },

    /** Loads splash adverts. */
    loadStarCoopen(args: PagingArgs) {
      return this.loadRows('starCoopen', APIPATH.index_starCoopen, args, {
        fail: '网络出现了波动,请重试',
      })
    },
  },
  { shared: 'all' },
)
