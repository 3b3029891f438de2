import { APIPATH } from '@/libs/config'
import { ask } from '@/libs/core'

/** The buyer of a task asks for the money back. Gives whatever the service answered. */
export const doRefunds = (request: {
  taskid: number
  title: string
  data: string
  thumbs: string[]
}) => ask(APIPATH.task_refunds, request)
