import type { VersionItem } from '@/libs/startup'
import { area } from '../../core/area'
import { db, records } from '../../core/db'
import { addDesk } from '../../core/operator'

/** Versions of the app that people are asked to install. */

const PACKAGE = '/upfile/app/zelvo.apk'

const releases = records(() => ({
  newest: { version: 372, vercode: '3.7.2', memo: '当前版本' } as VersionItem,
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
      releases.newest = { version: Number(version), vercode, memo, url, isupdate: Number(isupdate) }
    },
  },
})

area({
  '/tools/bootStrap': ({ origin }) => {
    const { newest } = releases
    // The package is a sample: nothing can install it.
    db.files.set(PACKAGE, {
      type: 'application/vnd.android.package-archive',
      bytes: new TextEncoder().encode('sample'),
    })
    return { vitem: { ...newest, url: newest.url || origin + PACKAGE } }
  },
})
