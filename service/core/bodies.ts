import { bodyLimit } from 'hono/body-limit'
import { HTTPException } from 'hono/http-exception'

/** Limits the size of request bodies, and reports why a body can't be read. */

export const atMost = (maxSize: number) =>
  bodyLimit({
    maxSize,
    onError: ({ json }) => json({ code: 413, msg: '内容太大' }, 413),
  })

export async function readable<Content>(read: () => Content | Promise<Content>): Promise<Content> {
  try {
    return await read()
  } catch (error) {
    throw new HTTPException(400, { message: `内容无法读取: ${(error as Error).message}` })
  }
}
