import type { Config } from 'dompurify'

const ALLOWED: Config = {
  ALLOWED_TAGS:
    'a abbr b blockquote br code del div em figcaption figure h1 h2 h3 h4 h5 h6 hr i img ins li ol p pre s small span strong sub sup table tbody td tfoot th thead tr u ul'.split(
      ' ',
    ),
  ALLOWED_ATTR: 'href title src alt width height style align colspan rowspan target'.split(' '),
  ALLOW_DATA_ATTR: false,
  // Web pages, pages of the app and pictures; no scripts.
  ALLOWED_URI_REGEXP: /^(?:https?:|\/(?!\/)|#|data:image\/(?:png|jpe?g|gif|webp);)/i,
}

/**
 * Cleans HTML that comes from outside, by a list of what may stay. Text typed by people is never HTML
 * and must not come here: it is shown as text. `imageUrl` gives the full address of a picture's path.
 */
export async function richText(html: string, imageUrl = (path: string) => path): Promise<string> {
  const { default: purify } = await import('dompurify')
  const body = purify.sanitize(html, { ...ALLOWED, RETURN_DOM: true })!
  for (const picture of body.querySelectorAll('img[src]')) {
    picture.setAttribute('src', imageUrl(picture.getAttribute('src')!))
  }
  return body.innerHTML
}
