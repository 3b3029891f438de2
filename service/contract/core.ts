/*
 * Lists the fields of the app's general configuration and of its uploads.
 */
import type { Calls } from '.'

/**
 * `main` and `media` send the content as `upfile` but `stream` sends it as `data`, and only `main`
 * returns a `serialno`.
 */
export const core = {
  '/config': [
    '',
    `
      imgSrc fileUrl alipay express refunds ratio address hclinks stars skill market isdjexam level
      answer sexplain sqtags ioscheck
    `,
  ],
  '/config/airline': ['ostype', 'list[name wx img]'],
  '/upfile/main': ['upfile appdir issnap name debug', 'image{thumb thumbnail serialno msg}'],
  '/upfile/media': ['upfile starid appdir issnap name debug', 'media{thumb thumbnail}'],
  '/upfile/stream': ['data appdir issnap debug', 'image{thumb}'],
} satisfies Calls
