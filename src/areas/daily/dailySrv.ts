import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

/** Something that a fan can do every day for coins. */
export interface DailyTask {
  /** What kind it is; the icons go by this number. */
  taskid: number
  name: string
  /** How often it counts a day, and how often it was done today. */
  nsize: number
  csize: number
  /** How often it was done and not claimed. */
  wsize: number
  /** For each time. */
  coins: number
  /** The page on which it is done; empty where there is none of its own. */
  link: string
}

/** The kinds that are done in the app's own way. The others have a link, or lead to the forum. */
export const VISIT = 4
export const CHECK_IN = 5
export const VIDEO = 6

export interface WeekSignDay {
  /** The date as it is shown. */
  md: string
  /** 1 checked in, 0 not; any other day does not count. */
  issign: number
}

export interface SignCalendarDay {
  day: number
  /** As 20200501. */
  symd: number | string
  /** It does not belong to the month. */
  disabled?: number | boolean
  issign?: number | boolean
}

interface TaskBoard {
  tasks: DailyTask[]
  /** This week, from Monday on. */
  sign: WeekSignDay[]
}

/** What fans do every day for their star and for coins. */
export const useDailySrv = defineModule(
  'dailySrv',
  () => ({
    /** The month's check-ins by the id of the star. */
    signeds: {} as Record<number, SignCalendarDay[]>,
    /** The tasks of today, and the week of the star asked for last. */
    dtasks: {} as Partial<TaskBoard>,
    starid: 0,
  }),
  {
    /** Gives whether they came. */
    async loadTasks({ starid }: { starid: number }): Promise<boolean> {
      this.starid = starid
      const reply = await call<{ dtasks?: TaskBoard }>(
        APIPATH.starv2_dailytasks,
        { starid },
        { fail: false },
      )
      if (reply && starid === this.starid) this.dtasks = reply.dtasks ?? {}
      return !!reply
    },

    /** Loads the check-ins for a star; an empty `sym` stands for this month. */
    async loadMySigned(args: { starid: number; sym: '' }) {
      const reply = await call<{ list: SignCalendarDay[] }>(APIPATH.starv2_dailygstats, args, {
        fail: false,
      })
      if (reply) this.initSigneds({ starid: args.starid, list: reply.list })
    },

    initSigneds({ starid, list }: { starid: number; list: SignCalendarDay[] }) {
      this.signeds = { ...this.signeds, [starid]: list }
    },

    /** Marks a day as checked in: in the month of the star, and in the week, where it stands at `index`. */
    doSign({ starid, symd, index }: { starid: number; symd: number | string; index: number }) {
      const day = this.signeds[starid]?.find(
        (known) => String(known.symd) === String(symd) && !known.disabled,
      )
      if (day) day.issign = true
      const weekday = this.dtasks.sign?.[index]
      if (weekday) weekday.issign = 1
    },

    /** Nothing waits to be claimed any more. */
    setTasks({ taskid }: { taskid: number }) {
      const task = this.dtasks.tasks?.find((known) => known.taskid === taskid)
      if (task) task.wsize = 0
    },

    /** Claims what a task has earned; `coins` tells how much that was. */
    async sendAward(args: { taskid: number }) {
      const reply = await submit<{ coins: number }>(APIPATH.starv2_dailyawards, args)
      if (reply) this.setTasks(args)
      return reply ?? false
    },

    /** Turns the reminder to check in for a star on or off. */
    doSignTip(args: { starid: number; id: number; signtip: 0 | 1 }) {
      return write(APIPATH.starv2_dailysntip, args)
    },

    /** Tells that an advert was seen to its end. */
    doAdTasks() {
      return write(APIPATH.starv2_dailyadtask)
    },

    /** Tells that the user has opened the tasks; nobody is bothered when that fails. */
    doHpTasks(args: { taskid: number }) {
      return write(APIPATH.starv2_dailyhptask, args, { fail: false })
    },
  },
)
