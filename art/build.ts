import { mkdir, readdir, stat, writeFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import sharp, { type Sharp } from 'sharp'
import { pictures } from './pictures'

const SOURCES = fileURLToPath(new URL('.', import.meta.url))

/** Encoders by file extension. Pictures with other extensions are written as SVG. */
const encoders: Record<string, (image: Sharp) => Sharp> = {
  '.png': (image) => image.png({ palette: true }),
  '.jpg': (image) => image.jpeg({ quality: 80, mozjpeg: true }),
  '.gif': (image) => image.gif(),
}

/** Returns when a file was last written, or 0 if it doesn't exist. */
async function written(file: string): Promise<number> {
  return (await stat(file).catch(() => undefined))?.mtimeMs ?? 0
}

/**
 * Writes the app's pictures to `outDir`. Pictures that are newer than all their sources are skipped. Calls `begin` if
 * there are others, because drawing them takes a while.
 */
export async function writePictures(outDir: string, begin: () => void): Promise<void> {
  const sources = await readdir(SOURCES)
  const changed = Math.max(
    ...(await Promise.all(sources.map((source) => written(join(SOURCES, source))))),
  )
  const jobs = Object.entries(pictures).map(([path, draw]) => ({ file: join(outDir, path), draw }))
  const times = await Promise.all(jobs.map(({ file }) => written(file)))
  const stale = jobs.filter((_, index) => times[index]! <= changed)
  if (stale.length) begin()
  await Promise.all(
    stale.map(async ({ file, draw }) => {
      const drawing = Buffer.from(draw())
      // Encode first and write at the end: a cancelled build must not leave half a file behind.
      const bytes = await (encoders[extname(file)]?.(sharp(drawing)).toBuffer() ?? drawing)
      await mkdir(dirname(file), { recursive: true })
      await writeFile(file, bytes)
    }),
  )
}
