import type { SplashStar, StarVideo } from '@/areas/home/homeRecords'
import { setTabIcon } from '@/platform/tabBar'
import { APIPATH } from '@/libs/config'
import { cachedReply } from '@/libs/cachedReply'
import { DAY, HOUR, loadQuietly, parseAttachments, setFileAPIURL, type ApiReply } from '@/libs/core'
import { withLists } from '@/libs/numberedLists'
import { defineModule, type PagingArgs } from './defineModule'

export interface Named {
  name: string
  select?: boolean
}

/** Tile of a link grid on the home page. */
export interface HomeLink {
  name?: string
  ads: string
  link?: string
  /** Non-zero: requires a signed-in user. */
  islogin?: number
  /** Non-zero: the link leads to a tab page. */
  isindex?: number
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

/** Pictures and names for the boxes of the home page. They replace the app's own. */
export interface BoxIcons {
  /** Icons of 正能量, 小讨论, 饭制作, 新锐介绍 and Kiv数据, in this order. */
  indexIcon?: string[]
  starShow?: { ads?: string; name?: string; indexpaty?: string }
  starInterview?: { ads?: string; name?: string; sizetime?: string }
  /** Pictures for the study groups and for the stars of charity, in this order. */
  starPositive?: { ads?: string[] }
  /** `stime` is the background of the date. `avatar` replaces a missing picture. */
  GoodMorningSaid?: { stime?: string; avatar?: string }
}

/** Content of the home page. */
export interface HomeData {
  color?: { btn?: string; font?: string }
  /** Background for the title of the selected pane. */
  isselect?: string
  boxIcon?: BoxIcons
  toolset?: HomeGrid
  fansclub?: HomeGrid
  /** Non-zero: hides the charity links on iOS. */
  ioscheck?: number
  hiddenModule?: Record<string, number>
  tabbar?: { noselect: string; select: string }[]
  starMedias?: { lsize?: Partial<PictureSize> | string; [field: string]: unknown }[]
  items?: unknown
  [field: string]: unknown
}

export interface ServiceContact {
  name: string
  /** `qq:` with a number, or `wx:` with an id. */
  wx: string
  img?: string
}

/** Permissions that the head of a station can grant to its administrators. */
export interface StationCatalogue {
  /** Names of the roles. */
  roler: string[]
  access: { title: string; list: { method: string; title: string; desc: string }[] }[]
}

export interface StarProfiles {
  occupation?: Named[]
  /** Names by the number in the star's profile. 0 means none. */
  constellation?: string[]
  ostype?: string[]
  /** HTML below the Alipay option of every payment. */
  alitipsv2?: string
  [field: string]: unknown
}

/** Settings of the markets. */
export interface MarketTerms {
  /** Names of the categories by id. 0 means all. */
  category?: string[]
  /** Tags of custom merchandise by id. */
  tags?: Record<string, string>
  adsimg?: string
  /** Days after which an order counts as received. */
  expdays?: number
}

type ConfigReply = ApiReply & {
  fileUrl?: string
  stars?: Omit<StarProfiles, 'occupation'> & { occupation?: (string | Named)[] }
  skill?: { tags?: string[] }
  market?: MarketTerms
  indexdatas?: unknown
}

/** Kind of the last requested contacts. Responses for other kinds don't reach the state. */
let contactsAsked = 0

const firstState = {
  indexdatas: null as HomeData | null,
  /** Host of the pictures, which precedes relative paths. */
  imgSrc: import.meta.env.VITE_IMAGE_HOST as string,
  /** Account that receives bank transfers. */
  alipay: import.meta.env.VITE_PAYEE as string,
  /** Codes of the couriers by name. */
  express: {} as Record<string, string>,
  refunds: [] as { key: string; val: string }[],
  ratio: {} as {
    /** Fee of a withdrawal from the wallet, as a fraction of the amount. */
    wallet_ratio?: number
    /** Number of users who have the guarantee. */
    security?: { joins: number }
    /** Present if users can earn coins. The app then shows their balance. */
    common_award?: unknown
    [field: string]: unknown
  },
  /** Names and maximum scores of the parts of a score, for fans (`user`, `umax`) and for stations (`site`, `smax`). */
  level: {} as { user?: string[]; umax?: number[]; site?: string[]; smax?: number[] },
  address: {} as {
    citys?: Record<string, string>
    /** Keys of the provinces with higher postage. */
    remotecitys?: (string | number)[]
    [field: string]: unknown
  },
  /** Links to help and rule pages by name. */
  hclinks: {} as Record<string, string>,
  stars: null as StarProfiles | null,
  /** Names of the categories of services and tasks by number. 0 means none. */
  skill: {} as { tags?: string[] },
  market: {} as MarketTerms,
  /** Names of the coin plaza's tags by id. */
  sqtags: {} as Record<string, string>,
  /** Security questions to choose from. The service identifies a question by its index here. */
  answer: { questions: [] as string[] },
  /** Rules of the councils that supervise fan stations. */
  sexplain: {} as { item?: { title: string; text: string }[] },
  isdjexam: 0,
  access: null as StationCatalogue | null,
  weixin: null as ServiceContact[] | null,
  /** Videos by kind: 2 are greetings of stars, 3 are films by fans. */
  starShow: { 1: [], 2: [], 3: [] } as Record<number, StarVideo[]>,
  starCoopen: [] as SplashStar[],
  /** Non-zero: the app sells no coins on iOS. */
  ioscheck: 0 as unknown,
}

/** Configuration that is the same for all users: home page, regions, fees, links and contacts. */
export const useConfigSrv = defineModule(
  'configSrv',
  () => structuredClone(firstState),
  {
    /** Returns the full address of a picture. Relative paths refer to the picture host. */
    imageUrl(path?: string): string {
      if (!path || /^(https?:|data:|blob:|\/static\/)/.test(path)) return path ?? ''
      return this.imgSrc + path
    },

    /** Returns whether a province has higher postage. The service sends its key as text or as a number. */
    isRemote(citykey?: string | number): boolean {
      return !!this.address.remotecitys?.some((key) => String(key) === String(citykey))
    },

    /** Loads the content of the home page. Pass `skipCache` if the cached data is known to be stale. */
    async loadIndex({ skipCache = false } = {}): Promise<boolean> {
      const reply = await cachedReply<{ datas: HomeData }>({
        path: APIPATH.index_dataset,
        body: { skey: 'zelvo_home' },
        lifetime: 600,
        skipCache,
      })
      if (!reply?.datas) return false
      const { tabbar, starMedias, ...datas } = reply.datas
      if (tabbar && tabbar.length > 4) {
        tabbar.forEach(({ noselect, select }, index) =>
          setTabIcon(index, this.imageUrl(noselect), this.imageUrl(select)),
        )
      }
      const medias = starMedias?.map((media) => ({
        ...media,
        lsize: parseAttachments<PictureSize>(media.lsize),
      }))
      this.initSet({ indexdatas: { ...datas, tabbar, starMedias: medias } })
      return true
    },

    /** Loads the general configuration and stores each key of it in the state. */
    async loadConfig({ skipCache = false } = {}): Promise<boolean> {
      const reply = await cachedReply<ConfigReply>({
        path: APIPATH.tools_config,
        lifetime: 7200,
        usable: ({ indexdatas }) => !!indexdatas,
        skipCache,
      })
      if (!reply) return false
      setFileAPIURL(reply.fileUrl)
      // `loadIndex` loads and normalises the home page's content.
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
      // Keep the app's defaults for keys that the service leaves empty.
      const said = Object.entries({ ...config, ...lists }).filter(([, value]) => value != null)
      this.initSet(Object.fromEntries(said))
      return true
    },

    /** Loads the configuration if it is missing, for pages that calculate with it. Returns whether it is available. */
    async needConfig(): Promise<boolean> {
      return !!this.stars || !!(await loadQuietly(() => this.loadConfig())).found
    },

    /** Loads the permissions and roles of station administrators. */
    async loadSite() {
      const reply = await cachedReply<{ access: StationCatalogue }>({
        path: APIPATH.tools_station,
        lifetime: DAY,
      })
      if (reply?.access) this.initSet({ access: withLists(reply.access, 'roler') })
    },

    /**
     * Loads and returns the customer-service contacts of a kind. The state keeps only the kind that was requested last.
     */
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

    /** Loads the stars that the splash screen has shown. */
    loadStarCoopen(args: PagingArgs) {
      return this.loadRows('starCoopen', APIPATH.index_starCoopen, args, {
        fail: '网络出现了波动,请重试',
      })
    },
  },
  { shared: 'all' },
)
