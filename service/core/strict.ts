import { COMMON, contract } from '../contract'
import { PUSHED } from '../contract/chat'
import { refuse, type Body } from './area'
import { records } from './db'
import type { Answer } from './once'
import { addDesk } from './operator'

/**
 * The local service supports a few fields that the contract does not have. In strict mode it ignores and omits them, and
 * sends all numbers as text and empty lists as `null`, so that the app can be tried as it works with other services.
 */
const mode = records(() => ({ strict: false }))
export const isStrict = () => mode.strict

addDesk('contract', {
  title: '接口字段',
  rows: () => [
    mode.strict
      ? { id: 'fields', text: '只收发约定的字段', actions: ['关闭'] }
      : { id: 'fields', text: '包含附加字段', actions: ['只用约定'] },
  ],
  actions: {
    只用约定: () => void (mode.strict = true),
    关闭: () => void (mode.strict = false),
  },
})

/** The agreed part of a value: all of it, some fields of a record, or some fields of each row. */
type Shape = true | Fields | [Fields]
interface Fields {
  [name: string]: Shape
}

/** Parses the words `list[`, `id`, `user{`, `nick`, `}`, `]`. */
function parse(words: string[]): Fields {
  const fields: Fields = {}
  for (let word = words.shift(); word && /\w/.test(word); word = words.shift()) {
    const name = word.replace(/\W/, '')
    fields[name] = word.endsWith('[') ? [parse(words)] : word.endsWith('{') ? parse(words) : true
  }
  return fields
}

const shapeOf = (fields: string) => parse(fields.match(/\w+[[{]?|[\]}]/g) ?? [])

function keep(shape: Shape, value: unknown): unknown {
  if (shape === true || value === null || typeof value !== 'object') return value
  if (Array.isArray(shape) !== Array.isArray(value)) {
    throw new Error(`The contract has another form: ${JSON.stringify(shape)}`)
  }
  if (Array.isArray(shape)) return (value as unknown[]).map((row) => keep(shape[0], row))
  const agreed = Object.entries(value).filter(([name]) => Object.hasOwn(shape, name))
  return Object.fromEntries(agreed.map(([name, part]) => [name, keep(shape[name]!, part)]))
}

const fieldsOf = (path: string) => (contract as Record<string, [string, string] | undefined>)[path]

/** Refuses a request without a field that the contract requires. The remote service may do so, too. */
export function requireFields(path: string, body: Body) {
  const [sends = ''] = fieldsOf(path) ?? []
  if (!mode.strict) return
  const missing = sends.match(/\w+(?![\w?])/g)?.filter((name) => body[name] === undefined)
  if (missing?.length) refuse(`${path} 缺少 ${missing.join(', ')}`)
}

export function agreedRequest(path: string, body: Body): Body {
  const [sends] = fieldsOf(path) ?? []
  if (!mode.strict || sends === undefined) return body
  return keep(shapeOf(`${COMMON} ${sends}`), body) as Body
}

const withTexts = (value: unknown): object =>
  JSON.parse(
    JSON.stringify(value, (_, part: unknown) => {
      if (Array.isArray(part) && !part.length) return null
      return typeof part === 'number' ? `${part}` : part
    }),
  ) as object

export function agreedReply(path: string, reply: Answer): object {
  const [, gives] = fieldsOf(path) ?? []
  // Refusals are the same for all paths.
  if (!mode.strict || gives === undefined || reply.code !== 0) return reply
  return withTexts(keep(shapeOf(`code msg ${gives}`), reply))
}

/** Returns the packet with a message that the chat server pushes. */
export function pushed(apcode: keyof typeof PUSHED, message: object) {
  const agreed = mode.strict ? keep(shapeOf(PUSHED[apcode]), message) : message
  return { apcode, msg: JSON.stringify(agreed) }
}
