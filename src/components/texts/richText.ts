import purify, { type Config } from 'dompurify'

const words = (text: string) => text.trim().split(/\s+/)

const TAGS = words(`
  a abbr article aside b blockquote br caption center code dd del div dl dt em figcaption figure font footer
  h1 h2 h3 h4 h5 h6 header hr i img ins li mark ol p pre s section small source span strike strong sub sup
  table tbody td tfoot th thead tr u ul video
`)
/** Attributes for the appearance. Their values are not addresses, so they are not checked as such. */
const LOOKS = words('align bgcolor color colspan face height rowspan size target valign width')

/** Elements with a gap between them and the next element. */
const BLOCKS = 'p, h1, h2, h3, h4, ul, ol, dl, table, section, center, article, img, video'

const ALLOWED: Config = {
  ALLOWED_TAGS: TAGS,
  ALLOWED_ATTR: [...LOOKS, ...words('alt href poster src style title')],
  ADD_URI_SAFE_ATTR: LOOKS,
  ALLOW_DATA_ATTR: false,
  // Allows web addresses, pages of the app and embedded pictures, but no scripts.
  ALLOWED_URI_REGEXP: /^(?:https?:|\/|#|data:image\/(?:png|jpe?g|gif|webp);)/i,
}

/**
 * Sanitises HTML with a list of allowed tags and attributes. Never pass text typed by users, which is shown as plain
 * text. `imageUrl` returns the full address for the path of a picture.
 */
export function richText(html: string, imageUrl = (path: string) => path): string {
  const body = purify.sanitize(html, { ...ALLOWED, RETURN_DOM: true })!
  for (const name of ['src', 'poster']) {
    for (const media of body.querySelectorAll(`[${name}]`)) {
      // `//host/…` takes the protocol of the web page around it. In the app that may not be a web protocol.
      const path = media.getAttribute(name)!.replace(/^\/\//, 'https://')
      media.setAttribute(name, imageUrl(path))
    }
  }
  for (const link of body.querySelectorAll('a[href^="//"]')) link.removeAttribute('href')
  for (const picture of body.querySelectorAll('img:not([alt])')) picture.setAttribute('alt', '图片')
  for (const video of body.querySelectorAll('video')) {
    for (const name of ['controls', 'playsinline']) video.setAttribute(name, '')
    video.setAttribute('preload', 'metadata')
  }
  // The style sheet can't select these elements itself: a selector that ends with `+ *` makes the browser style all open
  // pages again whenever one opens.
  for (const next of body.querySelectorAll(`:is(${BLOCKS}) + *`)) next.classList.add('after-block')
  return body.innerHTML
}
