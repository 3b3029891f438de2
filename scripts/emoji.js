import { execSync } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { brotliCompressSync } from 'node:zlib'

/**
 * Extracts the emoji that the sources use into one small file, because the whole package has a hundred megabytes. Run
 * this script after a source has started to use a new emoji.
 */
const SET = '@iconify-json/fluent-emoji@1.2.7'
const KEPT = 'art/emoji.json.br'

const folder = mkdtempSync(`${tmpdir()}/emoji-`)
execSync(`npm install --no-audit --no-fund --prefix "${folder}" ${SET}`, { stdio: 'inherit' })
const path = `${folder}/node_modules/@iconify-json/fluent-emoji/icons.json`
const { icons } = JSON.parse(readFileSync(path, 'utf8'))
rmSync(folder, { recursive: true })

/** All words in the string literals of the sources. One literal can list several emoji. */
const words = ['art', 'service'].flatMap((source) =>
  readdirSync(source, { recursive: true })
    .filter((file) => file.endsWith('.ts'))
    .flatMap(
      (file) => readFileSync(`${source}/${file}`, 'utf8').match(/(?<=')[a-z\d -]+(?=')/g) ?? [],
    )
    .flatMap((text) => text.split(' ')),
)
const names = [...new Set(words)].filter((word) => Object.hasOwn(icons, word)).sort()

/** Makes the gradient ids of an emoji unique, because a picture can contain several emoji. */
function own(name) {
  const { body } = icons[name]
  const ids = [...body.matchAll(/ id="([^"]+)"/g)].map(([, id]) => id)
  return body.replace(/(?<= id="|#)[\w-]+(?=[")])/g, (id) =>
    ids.includes(id) ? `${name}_${ids.indexOf(id)}` : id,
  )
}

const kept = Object.fromEntries(names.map((name) => [name, { body: own(name) }]))
writeFileSync(KEPT, brotliCompressSync(JSON.stringify({ icons: kept })))
console.log(`  ${KEPT}   ${names.length} emoji`)
