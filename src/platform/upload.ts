import { request, TIMEOUT, type HttpResponse } from './http'

export interface Upload {
  url: string
  content: Blob
  /** What the file is called; its ending tells some services what it is. */
  name?: string
  /** Form field that carries the file. */
  field: string
  fields?: Record<string, string | number>
  headers?: Record<string, string>
  /** Hears how many percent are sent. */
  progress?: (percent: number) => void
}

/** Sends a file as a multipart form. Any HTTP status is an answer; only a transport failure throws. */
export function upload({
  url,
  content,
  name = 'upload',
  field,
  fields = {},
  headers,
  progress,
}: Upload): Promise<HttpResponse> {
  const form = new FormData()
  for (const [key, value] of Object.entries(fields)) form.set(key, String(value))
  form.set(field, content, name)
  if (!progress) return request({ url, method: 'POST', headers, body: form })
  return new Promise((resolve, reject) => {
    // Unlike `fetch`, it tells how far it has come.
    const sent = new XMLHttpRequest()
    sent.open('POST', url)
    sent.timeout = TIMEOUT
    for (const [key, value] of Object.entries(headers ?? {})) sent.setRequestHeader(key, value)
    sent.upload.onprogress = ({ loaded, total }) => progress(Math.round((100 * loaded) / total))
    sent.onload = () => resolve({ status: sent.status, text: sent.responseText })
    sent.onerror = sent.ontimeout = () => reject(new Error('upload broke off'))
    sent.send(form)
  })
}
