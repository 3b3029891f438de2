import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import type { GuessTitles, PassingGuess } from './guessRecord'

/** Requests about guesses whose responses aren't stored in `starshowSrv`. */

/** Loads the latest guesses of other fans. A failure isn't reported, because they are only decoration. */
export const loadPassing = async (subjectid: number) =>
  (await call<{ list: PassingGuess[] }>(APIPATH.guess_barrage, { subjectid }, { fail: false }))
    ?.list

export const loadTitles = async (tagid: string) =>
  (
    await call<{ ctags: GuessTitles }>(
      APIPATH.guess_title,
      { tagid },
      { fail: '网络发送异常,请重试' },
    )
  )?.ctags
