import { fileTimeout, request, type HttpResponse } from './http'

export interface Upload {
  url: string
  content: Blob
  /** File name. Some services detect the type by its extension. */
  name?: string
  /** Form field that contains the file. */
  field: string
  fields?: Record<string, string | number>
  headers?: Record<string, string>
  /** Receives the progress in percent. */
  progress?: (percent: number) => void
}

/**
 * Uploads a file as a multipart form. Returns the response, whatever its HTTP status, and throws only if there is none.
 */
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
  const timeout = fileTimeout(content.size)
  if (!progress) return request({ url, method: 'POST', headers, body: form, timeout })
  return new Promise((resolve, reject) => {
    // `fetch` reports no upload progress.
    const sent = new XMLHttpRequest()
    sent.open('POST', url)
    sent.timeout = timeout
    for (const [key, value] of Object.entries(headers ?? {})) sent.setRequestHeader(key, value)
    sent.upload.onprogress = ({ loaded, total }) => progress(Math.round((100 * loaded) / total))
    sent.onload = () => resolve({ status: sent.status, text: sent.responseText })
    sent.onerror = sent.ontimeout = () => reject(new Error('upload broke off'))
    sent.send(form)
  })
}
