/**
 * Application for a certification as a fan station or as the author of original works. The proof is the user's page on
 * another platform.
 */
export interface Certification {
  star: string
  starid: number
  /** Name of the user on that platform. */
  name: string
  /** Position in the list of platforms. */
  platform: number
  /** Address of the user's page on that platform. */
  link: string
  /** Screenshot of that page: a file on the phone, or a path on the service. */
  thumb: { path: string; size: number } | null
}

/** Application ready to be sent, with the path of the uploaded screenshot. */
export type CertificationPapers = Omit<Certification, 'thumb'> & { thumb: string }

export const emptyCertification = (): Certification => ({
  star: '',
  starid: 0,
  name: '',
  platform: 1,
  link: '',
  thumb: null,
})

/** Returns a screenshot that is already on the service. */
export const storedThumb = (path?: string) => (path ? { path, size: 0 } : null)
