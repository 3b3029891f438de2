import {
  HAS_NONE,
  OPEN,
  type BoardTask,
  type ServiceItem,
  type ServiceRow,
  type ServiceShop,
  type TaskRecord,
} from '@/areas/skill/skillRecord'
import {
  area,
  number,
  page,
  refuse,
  refuseAccess,
  text,
  type Body,
  type Call,
} from '../../core/area'
import { toHtml } from '../../core/webPage'
import { addSearch } from '../home/search'
import type { Job } from './job'
import {
  amountOf,
  boardState,
  coverOf,
  findService,
  isJobSeenBy,
  isShopSeenBy,
  offeredBy,
  onBoard,
  onOffer,
  serviceGrade,
  shopGrade,
  shopOfUser,
  skill,
  toTask,
  type Shop,
} from './skill'

/** Requests for browsing the skill market. */

/** A shop for a viewer. Only its owner sees the services that are not on offer. */
function toShop(shop: Shop, viewer?: number): ServiceShop {
  const offered = offeredBy(shop)
  return {
    id: shop.id,
    idstr: shop.idstr,
    userid: shop.userid,
    status: shop.status,
    title: shop.title,
    ads: shop.ads,
    thumbs: shop.thumbs,
    desc: toHtml(shop.desc),
    price: shop.price,
    minprice: offered.length ? Math.min(...offered.map(({ price }) => price)) : 0,
    ostypes: [...new Set(offered.map(({ ostype }) => ostype))],
    grade: shopGrade(shop),
    stime: shop.stime,
    sharetext: `我在 @Zelvo 发现了「${shop.title}」，快来看看能帮你做什么！`,
    services: shop.userid === viewer ? shop.services : offered,
  }
}

/** Returns a filter for the requested services or tasks. An empty category, or 0, matches all of them. */
const matches = ({ query, ostype }: Body) => {
  const words = text(query).trim().toLowerCase()
  return (row: Pick<Job, 'title' | 'desc' | 'ostype'>) =>
    `${row.title}${row.desc}`.toLowerCase().includes(words) &&
    (!number(ostype) || row.ostype === number(ostype))
}

function servicesFor(body: Body): ServiceRow[] {
  const [least, most] = [number(body.minprice), number(body.maxprice) || Infinity]
  const isWanted = matches(body)
  return onOffer()
    .filter(({ service }) => isWanted(service) && service.price >= least && service.price <= most)
    .map(({ shop, service }) => {
      const { idstr, ostype, title, price } = service
      return { idstr, ostype, title, price, ads: coverOf(service, shop) }
    })
}

const toBoard = (job: Job): BoardTask => {
  const { idstr, ostype, ads, title, price, stime } = job
  return { idstr, ostype, ads, title, price, stime, status: boardState(job) }
}

/** Finds the requested service with its shop, if the user may see it. */
function serviceFor({ user }: Call, isWanted: (service: ServiceItem) => boolean) {
  const found = findService(isWanted)
  return found && isShopSeenBy(found.shop, user?.id) ? found : refuse('该服务不存在')
}

/** Finds the requested job, if the user may see it. */
function jobFor({ user }: Call, isWanted: (job: Job) => boolean): Job {
  const job = skill.jobs.find(isWanted) ?? refuse('该任务不存在')
  return isJobSeenBy(job, user?.id) ? job : refuseAccess('该任务未上架')
}

function taskFor(call: Call): TaskRecord {
  const { body, user, origin } = call
  const job = jobFor(call, ({ idstr, original }) => !original && idstr === text(body.idstr))
  return {
    ...toTask(job),
    isaccept: user && job.candidates.includes(user.id) ? 1 : 0,
    sharelink: `${origin}/#/pages/skill/detail_task?idstr=${encodeURIComponent(job.idstr)}`,
    sharetext: `有人在 @Zelvo 找人帮忙「${job.title}」，你会吗？`,
  }
}

addSearch('skill', (query) => servicesFor({ query }))

area({
  '/skill/getServicesv2': ({ body }) => ({ list: page(servicesFor(body), body) }),

  '/skill/getServices': ({ user, body }) => {
    const isWanted = matches(body)
    const found = new Set(
      onOffer()
        .filter(({ service }) => isWanted(service))
        .map(({ shop }) => shop),
    )
    return { list: page([...found], body).map((shop) => toShop(shop, user?.id)) }
  },

  '/skill/getServiceDetail': ({ user, body }) => {
    const idstr = text(body.idstr)
    const shop = idstr
      ? skill.shops.find((row) => row.idstr === idstr && isShopSeenBy(row, user?.id))
      : user && shopOfUser(user.id)
    if (!shop) refuse(idstr ? '该技能店铺不存在' : '您还没有技能店铺', HAS_NONE)
    return { datas: toShop(shop, user?.id) }
  },

  '/skill/getServiceDetailv2': (call) => {
    const { shop, service } = serviceFor(call, ({ idstr }) => idstr === text(call.body.idstr))
    const { id, idstr: midstr, userid, status, title, desc, sharetext } = toShop(shop)
    return {
      datas: {
        id,
        midstr,
        userid,
        status,
        title,
        desc,
        sharetext,
        ads: coverOf(service, shop),
        thumbs: service.thumbs,
        service: { ...service, desc: toHtml(service.desc), grade: serviceGrade(service) },
      },
    }
  },

  '/skill/getServiceBasic': (call) => {
    const id = number(call.body.id)
    const { shop, service } = serviceFor(call, (row) => row.id === id)
    const { idstr, title, price } = service
    return { datas: { id, idstr, title, price, ads: coverOf(service, shop) } }
  },

  '/skill/getTasks': ({ body }) => {
    const found = onBoard().filter(matches(body))
    const total = found.filter((job) => boardState(job) === OPEN).length
    return { list: page(found, body).map(toBoard), total }
  },

  '/skill/getTaskDetail': (call) => ({ datas: taskFor(call) }),

  '/skill/getTaskBasic': (call) => {
    const job = jobFor(call, ({ id }) => id === number(call.body.id))
    const { id, idstr, title, ads, price } = job
    return { datas: { id, idstr, title, ads, price, amount: amountOf(job) } }
  },
})
