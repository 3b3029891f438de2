/** Error of the core helpers, with an HTTP status or a code of their own, and a message to show. */
export class ApiError extends Error {
  constructor(
    readonly code: number,
    readonly msg: string,
  ) {
    super(msg)
    this.name = 'ApiError'
  }
}
