import { APIPATH } from '@/libs/config'
import { ask, write } from '@/libs/core'

/** The buyer of a task asks for the money back. Gives whatever the service answered. */
export const doRefunds = (request: {
  taskid: number
  title: string
  data: string
  thumbs: string[]
}) => ask(APIPATH.task_refunds, request)

/** The executor of a paid task agrees to give the money back. */
export const doDrawback = (taskid: number) => write(APIPATH.task_drawback, { taskid })
