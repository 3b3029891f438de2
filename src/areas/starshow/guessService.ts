import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import type { GuessTitles, PassingGuess } from './guessRecord'

/** Service calls about the guesses, but for those that `starshowSrv` keeps. */

/** Guesses of others, to pass by. Where none come, none pass. */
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
