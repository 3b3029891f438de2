import { Storage } from '@/libs/config'
import { getStorage, setStorage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Stored {
    /** Codes of private projects that were opened on this phone, by project id. */
    dzIdolsCryptcode: Record<number, string>
  }
}

const codes = () => getStorage(Storage.onIdolsCryptcode) ?? {}

/** Returns the stored code of a private project, or an empty text. */
export const openingCode = (id: number) => codes()[id] ?? ''

export const keepCode = (id: number, cryptcode: string) =>
  setStorage(Storage.onIdolsCryptcode, { ...codes(), [id]: cryptcode })

/**
 * Adds the project's code to the parameters of a request. The service returns data of a private project only with its
 * code.
 */
export const withCode = <About extends { id: number } | { yyaid: number }>(about: About) => ({
  cryptcode: openingCode('yyaid' in about ? about.yyaid : about.id),
  ...about,
})
