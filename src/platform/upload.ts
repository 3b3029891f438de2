import { TIMEOUT, type HttpResponse } from './http'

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
  headers = {},
  progress,
}: Upload): Promise<HttpResponse> {
  const form = new FormData()
  for (const [key, value] of Object.entries(fields)) form.set(key, String(value))
  form.set(field, content, name)
  return new Promise((resolve, reject) => {
    // Unlike `fetch`, it tells how far it has come.
    const request = new XMLHttpRequest()
    request.open('POST', url)
    request.timeout = TIMEOUT
    for (const [key, value] of Object.entries(headers)) request.setRequestHeader(key, value)
    if (progress) {
      request.upload.onprogress = ({ loaded, total }) =>
        progress(Math.round((100 * loaded) / total))
    }
    request.onload = () => resolve({ status: request.status, text: request.responseText })
    request.onerror = request.ontimeout = () => reject(new Error('upload broke off'))
    request.send(form)
  })
}
