import { vi } from 'vitest'
import { decrypt, encrypt } from '@/libs/scrambler'

/** Simulates the service in unit tests: it responds from a table and records the requests. */

export interface Sent {
  path: string
  body: Record<string, unknown>
  headers: Record<string, string>
}

type Answer = object | ((sent: Sent) => object | Promise<object>)

/** Responds to requests by path. A function that throws simulates a broken connection. */
export function fakeService(answers: Record<string, Answer>) {
  const sent: Sent[] = []
  vi.stubGlobal('fetch', async (url: string, init: RequestInit = {}) => {
    const { pathname, origin } = new URL(url)
    const path = pathname in answers ? pathname : origin + pathname
    const text = typeof init.body === 'string' ? init.body : ''
    const scrambled = /^\d+\$/.test(text) || !text
    const call: Sent = {
      path,
      body: JSON.parse((scrambled && text ? decrypt(text) : text) || '{}') as Sent['body'],
      headers: (init.headers ?? {}) as Record<string, string>,
    }
    sent.push(call)
    const answer = answers[path]
    if (!answer) return new Response('', { status: 404 })
    const reply =
      typeof answer === 'function' ? await (answer as (sent: Sent) => object)(call) : answer
    if (reply instanceof Response) return reply
    const json = JSON.stringify(reply)
    return new Response(scrambled ? encrypt(json) : json)
  })
  return sent
}

/** Creates a response that arrives only when the test calls `answer`. */
export function later<Reply extends object>() {
  let answer!: (reply: Reply) => void
  const reply = new Promise<Reply>((resolve) => (answer = resolve))
  return { reply: () => reply, answer }
}
