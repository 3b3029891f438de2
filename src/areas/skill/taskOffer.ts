import { dateStr, DAY, minuteInChina } from '@/libs/core'
import { given, type Rule } from '@/libs/validator'
import { inPriceRange, isCategory } from './shopForm'
import type { TaskRecord } from './skillRecord'
import type { TaskOffer } from './skillService'

/** Form of a task. Its deadline is in the format of the picker: `Y-m-d h:i`. */

const minute = (time?: number) => dateStr(time, 'Y-m-d h:i')

export const newTask = (now: number): TaskOffer => ({
  id: 0,
  idstr: '',
  title: '',
  desc: '',
  ads: '',
  thumbs: [],
  ostype: 0,
  reftype: 1,
  price: '',
  expire: minute(now + 7 * DAY * 1000),
})

export const taskForm = (task: TaskRecord): TaskOffer => ({
  id: task.id,
  idstr: task.idstr,
  title: task.title,
  desc: task.desc,
  ads: task.ads,
  thumbs: [...task.thumbs],
  ostype: task.ostype,
  reftype: 1,
  price: String(task.price),
  expire: minute(task.expire),
})

export const taskRules: Rule<keyof TaskOffer>[] = [
  given('ads', '请上传封面图'),
  given('title', '请填写标题名称'),
  given('desc', '请填描述信息'),
  {
    name: 'price',
    checks: [
      { checkType: 'notnull', error: '请填写预付金额' },
      inPriceRange('任务金额应该在1-99999之间'),
    ],
  },
  { name: 'ostype', checks: [isCategory('请选择任务标签')] },
]

export const sentTask = (form: TaskOffer): TaskOffer => ({
  ...form,
  expire: `${minuteInChina(form.expire)}:00`,
})
