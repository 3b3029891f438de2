/*
 * Keeps the newest app release and the release log, and serves both to the app. Publishing at the
 * desk replaces the newest release and adds a log entry, so the two stay in step.
 */
import type { Release } from '@/areas/home/appUpdate'
import type { VersionItem } from '@/libs/versions'
import { area } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { db, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { asHtml } from '../../core/webPage'

/** App releases that users are asked to install. */

const PACKAGE = '/upfile/app/zelvo.apk'

/**
 * Lines go into the list as HTML without escaping, which the link in one of the notes below relies
 * on.
 */
const notes = (...lines: string[]) => `<ul>${lines.map((line) => `<li>${line}</li>`).join('')}</ul>`

const releases = records(() => ({
  newest: { version: 372, vercode: '3.7.2', memo: '当前版本' } as VersionItem,
  /** Newest first. */
  log: [
    {
      stime: daysBack(6, 6),
      vercode: '3.7.2',
      remark: notes('钱包提现可以使用技能卡抵扣手续费', '修复了应援日历在跨月时的显示问题'),
    },
    {
      stime: daysBack(41, 41),
      vercode: '3.7.0',
      remark: notes(
        '粉丝站管理后台全面安全升级',
        '订单列表可以按类型筛选，<a href="/pages/helpcenter/index">了解更多</a>',
      ),
    },
    {
      stime: daysBack(97, 97),
      vercode: '3.6.5',
      remark: notes('新增 Kiv币广场', '图片加载更快，更省流量'),
    },
  ] as Release[],
}))

addDesk('versions', {
  title: '新版本',
  form: {
    version: '版本号 (应用是 372)',
    vercode: '名称',
    memo: '说明',
    url: '网页,空着是安装包',
    isupdate: '1 为强制',
  },
  rows: () => [{ id: 'newest', text: `${releases.newest.vercode} ${releases.newest.memo}` }],
  actions: {
    发布: ({ version, vercode, memo, url, isupdate }) => {
      // The whole object is replaced, so a `url` from the previous release doesn't carry over.
      // Form values arrive as text, hence the conversions.
      releases.newest = { version: Number(version), vercode, memo, url, isupdate: Number(isupdate) }
      // `unshift` keeps the log newest first. `remark` holds HTML, so the typed memo is converted.
      releases.log.unshift({ stime: seconds(), vercode: vercode ?? '', remark: asHtml(memo ?? '') })
    },
  },
})

area({
  '/tools/verlog': () => ({ list: releases.log }),

  '/tools/bootStrap': ({ origin }) => {
    const { newest } = releases
    // A placeholder that can be downloaded but not installed.
    db.files.set(PACKAGE, {
      type: 'application/vnd.android.package-archive',
      bytes: new TextEncoder().encode('sample'),
    })
    // `||` instead of `??` makes an empty form field fall back to the package as well.
    return { vitem: { ...newest, url: newest.url || origin + PACKAGE } }
  },
})
