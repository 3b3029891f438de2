/** A failure of the core helpers: an HTTP status, or a code of their own, and a text to show. */
export class ApiError extends Error {
  constructor(
    readonly code: number,
    readonly msg: string,
  ) {
    super(msg)
    this.name = 'ApiError'
  }
}
