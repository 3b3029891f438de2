import { compareClock } from './clock'

/** Time limit (ms) for requests. */
export const TIMEOUT = 60_000

/**
 * Slowest connection (bytes per ms) on which every file arrives: a quarter of a megabit per second. A limit that starts
 * again with each sent part would suit any connection, but `fetch` doesn't report them, and `XMLHttpRequest` can't refuse
 * redirects, which would forward the sign-in token.
 */
const SLOWEST = 30

/** Returns the time limit (ms) for the transfer of a file. */
export const fileTimeout = (size: number) => TIMEOUT + Math.ceil(size / SLOWEST)

export interface HttpRequest {
  url: string
  method?: string
  headers?: Record<string, string>
  body?: string | FormData
  /** Time limit (ms), including the time that it takes to send the body. */
  timeout?: number
}

export interface HttpResponse {
  status: number
  text: string
}

/** Pending requests. */
const running = new Set<Promise<unknown>>()

export const hasPendingRequests = () => running.size > 0

/** Waits until all pending requests have ended. */
export const requestsEnded = () => Promise.allSettled(running)

/** Sends a request and returns the response, whatever its HTTP status. Throws only if there is no response. */
export function request(sent: HttpRequest): Promise<HttpResponse> {
  const answer = send(sent)
  running.add(answer)
  const end = () => running.delete(answer)
  answer.then(end, end)
  return answer
}

async function send({
  url,
  method = 'GET',
  headers,
  body,
  timeout = TIMEOUT,
}: HttpRequest): Promise<HttpResponse> {
  const start = Date.now()
  const response = await fetch(url, {
    method,
    headers,
    body: method === 'GET' ? undefined : body,
    signal: AbortSignal.timeout(timeout),
    // A redirect would forward the headers, including the sign-in token, to any host that it names.
    redirect: headers ? 'error' : 'follow',
  })
  // Other responses may come from a cache or from another host.
  if (method === 'POST') compareClock(response.headers.get('Date'), start)
  return { status: response.status, text: await response.text() }
}
