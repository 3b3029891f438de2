import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

/** A task that fans can do every day for coins. */
export interface DailyTask {
  /** Type of the task. The names of the icons contain this number. */
  taskid: number
  name: string
  /** How often the task counts per day, and how often it was done today. */
  nsize: number
  csize: number
  /** Number of completions that have not been claimed yet. */
  wsize: number
  /** Reward per completion. */
  coins: number
  /** Page on which the task is done; may be empty. */
  link: string
}

/** Task types that the app handles itself. Other tasks open their `link`, or the forum if they have none. */
export const VISIT = 4
export const CHECK_IN = 5
export const VIDEO = 6

export interface WeekSignDay {
  /** Date as displayed. */
  md: string
  /** 1 if checked in, 0 if missed. Days with any other value don't count. */
  issign: number
}

export interface SignCalendarDay {
  day: number
  /** Date such as 20200501. */
  symd: number | string
  /** The day belongs to another month. */
  disabled?: number | boolean
  issign?: number | boolean
}

interface TaskBoard {
  tasks: DailyTask[]
  /** Days of this week, starting on Monday. */
  sign: WeekSignDay[]
}

/** Daily tasks and check-ins. */
export const useDailySrv = defineModule(
  'dailySrv',
  () => ({
    /** This month's check-ins by star id. */
    signeds: {} as Record<number, SignCalendarDay[]>,
    /** Today's tasks, and this week's check-ins for the star `starid`. */
    dtasks: {} as Partial<TaskBoard>,
    starid: 0,
  }),
  {
    /** Loads the tasks and returns whether it succeeded. */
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

    /** Loads the check-ins for a star. An empty `sym` means this month. */
    async loadMySigned(args: { starid: number; sym: '' }) {
      const reply = await call<{ list: SignCalendarDay[] }>(APIPATH.starv2_dailygstats, args, {
        fail: false,
      })
      if (reply) this.initSigneds({ starid: args.starid, list: reply.list })
    },

    initSigneds({ starid, list }: { starid: number; list: SignCalendarDay[] }) {
      this.signeds = { ...this.signeds, [starid]: list }
    },

    /** Marks a day as checked in, both in the star's month and in the week, where `index` is its position. */
    doSign({ starid, symd, index }: { starid: number; symd: number | string; index: number }) {
      const day = this.signeds[starid]?.find(
        (known) => String(known.symd) === String(symd) && !known.disabled,
      )
      if (day) day.issign = true
      const weekday = this.dtasks.sign?.[index]
      if (weekday) weekday.issign = 1
    },

    /** Marks all completions of a task as claimed. */
    setTasks({ taskid }: { taskid: number }) {
      const task = this.dtasks.tasks?.find((known) => known.taskid === taskid)
      if (task) task.wsize = 0
    },

    /** Claims the reward of a task. `coins` of the response is the amount. */
    async sendAward(args: { taskid: number }) {
      const reply = await submit<{ coins: number }>(APIPATH.starv2_dailyawards, args)
      if (reply) this.setTasks(args)
      return reply ?? false
    },

    /** Turns the check-in reminder for a star on or off. */
    doSignTip(args: { starid: number; id: number; signtip: 0 | 1 }) {
      return write(APIPATH.starv2_dailysntip, args)
    },

    /** Reports that the user has watched an advert to the end. */
    doAdTasks() {
      return write(APIPATH.starv2_dailyadtask)
    },

    /** Reports that the user has opened the tasks. A failure is not shown. */
    doHpTasks(args: { taskid: number }) {
      return write(APIPATH.starv2_dailyhptask, args, { fail: false })
    },
  },
)
