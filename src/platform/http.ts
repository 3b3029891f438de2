/** The phone gives up on a request, an upload or a download that has no answer after this time. */
export const TIMEOUT = 60_000

export interface HttpRequest {
  url: string
  method?: string
  headers?: Record<string, string>
  body?: string | FormData
}

export interface HttpResponse {
  status: number
  text: string
}

/** Requests without an answer so far. */
const running = new Set<Promise<unknown>>()

export const isAsking = () => running.size > 0

/** Waits until every request that is on its way has its answer. */
export const answered = () => Promise.allSettled(running)

/** Sends a request. Any HTTP status is an answer; only a transport failure throws. */
export function request(sent: HttpRequest): Promise<HttpResponse> {
  const answer = send(sent)
  running.add(answer)
  const end = () => running.delete(answer)
  answer.then(end, end)
  return answer
}

async function send({ url, method = 'GET', headers, body }: HttpRequest): Promise<HttpResponse> {
  const response = await fetch(url, {
    method,
    headers,
    body: method === 'GET' ? undefined : body,
    signal: AbortSignal.timeout(TIMEOUT),
    // Headers would go along to whatever host a redirect names, and the sign-in token is one of them.
    redirect: headers ? 'error' : 'follow',
  })
  return { status: response.status, text: await response.text() }
}
