import { refuse } from './area'
import { records } from './db'
import { addDesk } from './operator'

/** A service also refuses requests because it is busy. The operator starts and ends this, to try the app with refusals. */
const state = records(() => ({ refused: undefined as string | undefined }))

addDesk('busy', {
  title: '服务繁忙',
  form: { path: '接口路径（空为全部）' },
  rows: () =>
    state.refused === undefined
      ? []
      : [{ id: 'busy', text: `拒绝${state.refused || '所有请求'}`, actions: ['恢复'] }],
  actions: {
    拒绝: ({ path = '' }) => void (state.refused = path),
    恢复: () => void (state.refused = undefined),
  },
})

/** Refuses the request if the service is busy. */
export function requireTime(path: string) {
  if (state.refused !== undefined && path.startsWith(state.refused)) refuse('服务器忙,请稍后再试.')
}
