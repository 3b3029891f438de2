/*
 * Holds which home boxes are hidden, plus an iOS flag. The operator's desk flips them, and the
 * home page reads the result as 1 for shown and 0 for hidden.
 */
import { records } from '../../core/db'
import { addDesk } from '../../core/operator'

/** Switches that staff use to show or hide the boxes of the home tab. */

const NAMES = {
  starShow: '选秀',
  starInterview: '专访',
  starPositive: '正能量',
  starForum: '小讨论',
  starDataRank: 'Kiv数据',
  starWork: '饭制作的视频',
}

export const boxes = records(() => ({ off: new Set<string>(), ioscheck: false }))

export const switches = () =>
  Object.fromEntries(Object.keys(NAMES).map((key) => [key, boxes.off.has(key) ? 0 : 1]))

addDesk('home', {
  title: '首页',
  rows: () => [
    ...Object.entries(NAMES).map(([id, name]) => ({
      id,
      text: `${name} ${boxes.off.has(id) ? '—' : '✓'}`,
      actions: ['切换'],
    })),
    { id: 'ioscheck', text: `iOS 隐藏公益 ${boxes.ioscheck ? '✓' : '—'}`, actions: ['切换'] },
  ],
  actions: {
    切换: ({ id = '' }) => {
      // `delete` returns false if the id wasn't in the set, so one click hides a box and the next
      // shows it.
      if (id === 'ioscheck') boxes.ioscheck = !boxes.ioscheck
      else if (id in NAMES && !boxes.off.delete(id)) boxes.off.add(id)
    },
  },
})
