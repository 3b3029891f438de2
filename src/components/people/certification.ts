/**
 * What somebody fills in to be certified by their page on another platform: a fan station, or the author of
 * own works.
 */
export interface Certification {
  star: string
  starid: number
  /** What they are called there. */
  name: string
  /** Its place in the list of platforms. */
  platform: number
  /** Their page on it. */
  link: string
  /** Screenshot of that page: on the phone, or stored already. */
  thumb: { path: string; size: number } | null
}

/** A certification that is ready to be sent: with the path of its stored screenshot. */
export type CertificationPapers = Omit<Certification, 'thumb'> & { thumb: string }

export const emptyCertification = (): Certification => ({
  star: '',
  starid: 0,
  name: '',
  platform: 1,
  link: '',
  thumb: null,
})

/** A screenshot that the service has already. */
export const storedThumb = (path?: string) => (path ? { path, size: 0 } : null)
