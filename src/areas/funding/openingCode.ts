import { Storage } from '@/libs/config'
import { getStorage, setStorage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Stored {
    /** The codes that opened private projects on this phone, by project. */
    dzIdolsCryptcode: Record<number, string>
  }
}

const codes = () => getStorage(Storage.onIdolsCryptcode) ?? {}

/** What opens a private project on this phone, if anything does. */
export const openingCode = (id: number) => codes()[id] ?? ''

export const keepCode = (id: number, cryptcode: string) =>
  setStorage(Storage.onIdolsCryptcode, { ...codes(), [id]: cryptcode })

/** What a call says that is about a project: of a private one only who has its code learns anything. */
export const withCode = <About extends { id: number } | { yyaid: number }>(about: About) => ({
  cryptcode: openingCode('yyaid' in about ? about.yyaid : about.id),
  ...about,
})
