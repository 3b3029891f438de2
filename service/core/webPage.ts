import { html } from 'hono/html'

/** Escapes typed text for HTML or SVG. */
export const asHtml = (typed: string) =>
  typed.replace(/[<>&"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** Converts typed text to HTML, with a paragraph for each line. */
export const toHtml = (typed: string) =>
  typed
    .split(/\r?\n/)
    .map((line) => `<p>${asHtml(line)}</p>`)
    .join('')

export type Section = [heading: string, text: string]

export const webPage = (title: string, lead: string, sections: Section[]) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title}</title>
      <style>
        body {
          margin: 0 auto;
          padding: 20px 18px 40px;
          max-width: 640px;
          color: #26262b;
          font:
            15px/1.75 system-ui,
            'PingFang SC',
            'Noto Sans CJK SC',
            sans-serif;
        }
        h1 {
          font-size: 20px;
        }
        h2 {
          margin: 24px 0 4px;
          font-size: 16px;
        }
        p {
          margin: 0;
          color: #54545d;
        }
      </style>
      <h1>${title}</h1>
      <p>${lead}</p>
      ${sections.map(
        ([heading, text]) =>
          html`<h2>${heading}</h2>
            <p>${text}</p>`,
      )}
    </html>`
