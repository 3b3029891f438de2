import { toUrl } from './files'
import { request } from './http'

export interface Upload {
  url: string
  /** Path of the file on the phone. */
  path: string
  /** Form field that carries the file. */
  field: string
  fields: Record<string, string | number>
  headers?: Record<string, string>
}

/** Sends a file as a multipart form. */
export async function upload({ url, path, field, fields, headers }: Upload) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.set(name, String(value))
  const file = await (await fetch(await toUrl(path))).blob()
  form.set(field, file, file instanceof File ? file.name : 'upload')
  return request({ url, method: 'POST', headers, body: form })
}
