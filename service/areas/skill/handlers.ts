import { OPEN, type BoardTask, type ServiceRow, type ServiceShop } from '@/areas/skill/skillRecord'
import { area, number, page, refuse, text, type Body, type Call } from '../../core/area'
import { addSearch } from '../home/search'
import type { Job } from './job'
import {
  amountOf,
  boardState,
  coverOf,
  findService,
  jobOf,
  offeredBy,
  onBoard,
  onOffer,
  refundOf,
  serviceGrade,
  shopGrade,
  shopOfUser,
  skill,
  type Shop,
} from './skill'

/** Looking at the skill market. */

/** The word for somebody without a shop. */
const HAS_NONE = 30001

function toShop(shop: Shop): ServiceShop {
  const { top: _, ...kept } = shop
  const offered = offeredBy(shop)
  return {
    ...kept,
    minprice: offered.length ? Math.min(...offered.map(({ price }) => price)) : 0,
    ostypes: [...new Set(offered.map(({ ostype }) => ostype))],
    grade: shopGrade(shop),
    sharetext: `我在 @Zelvo 发现了「${shop.title}」，快来看看能帮你做什么！`,
  }
}

/** A blank stands for all categories, like 0. */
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

function taskFor({ body, user, origin }: Call) {
  const job = skill.jobs.find(({ idstr, original }) => !original && idstr === text(body.idstr))
  if (!job) return refuse('该任务不存在')
  const { candidates, top: _, reported, grade, ...kept } = job
  return {
    ...kept,
    ...refundOf(job),
    reftype: 1,
    amount: amountOf(job),
    isaccept: user && candidates.includes(user.id) ? 1 : 0,
    isfinish: reported ? 1 : 0,
    isgrade: grade ? 1 : 0,
    sharelink: `${origin}/#/pages/skill/detail_task?idstr=${encodeURIComponent(job.idstr)}`,
    sharetext: `有人在 @Zelvo 找人帮忙「${job.title}」，你会吗？`,
  }
}

addSearch('skill', (query) => servicesFor({ query }))

area({
  '/skill/getServicesv2': ({ body }) => ({ list: page(servicesFor(body), body) }),

  '/skill/getServices': ({ body }) => {
    const isWanted = matches(body)
    const found = new Set(
      onOffer()
        .filter(({ service }) => isWanted(service))
        .map(({ shop }) => shop),
    )
    return { list: page([...found], body).map(toShop) }
  },

  '/skill/getServiceDetail': ({ user, body }) => {
    const idstr = text(body.idstr)
    const shop = idstr
      ? skill.shops.find((row) => row.idstr === idstr)
      : user && shopOfUser(user.id)
    return {
      datas: toShop(shop ?? refuse(idstr ? '该技能店铺不存在' : '您还没有技能店铺', HAS_NONE)),
    }
  },

  '/skill/getServiceDetailv2': ({ body }) => {
    const found = findService(({ idstr }) => idstr === text(body.idstr))
    const { shop, service } = found ?? refuse('该服务不存在')
    const { id, idstr: midstr, userid, status, title, desc, sharetext } = toShop(shop)
    return {
      datas: {
        ...{ id, midstr, userid, status, title, desc, sharetext },
        ads: coverOf(service, shop),
        thumbs: service.thumbs,
        service: { ...service, grade: serviceGrade(service) },
      },
    }
  },

  '/skill/getServiceBasic': ({ body }) => {
    const id = number(body.id)
    const { shop, service } = findService((row) => row.id === id) ?? refuse('该服务不存在')
    const { idstr, title, price } = service
    return { datas: { id, idstr, title, price, ads: coverOf(service, shop) } }
  },

  '/skill/getTasks': ({ body }) => {
    const found = onBoard().filter(matches(body))
    const total = found.filter((job) => boardState(job) === OPEN).length
    return { list: page(found, body).map(toBoard), total }
  },

  '/skill/getTaskDetail': (call) => ({ datas: taskFor(call) }),

  '/skill/getTaskBasic': ({ body }) => {
    const job = jobOf(number(body.id))
    const { id, idstr, title, ads, price } = job
    return { datas: { id, idstr, title, ads, price, amount: amountOf(job) } }
  },
})
