import { mkdir, readdir, stat, writeFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import sharp, { type Sharp } from 'sharp'
import { pictures } from './pictures'

const SOURCES = fileURLToPath(new URL('.', import.meta.url))

/** A picture without one stays the drawing that it is. */
const encoders: Record<string, (image: Sharp) => Sharp> = {
  '.png': (image) => image.png({ palette: true }),
  '.jpg': (image) => image.jpeg({ quality: 80, mozjpeg: true }),
  '.gif': (image) => image.gif(),
}

/** When a file was last written; 0 when there is none. */
async function written(file: string): Promise<number> {
  return (await stat(file).catch(() => undefined))?.mtimeMs ?? 0
}

/** Writes the app's pictures into its folder `static/image`. Those newer than their sources stay. */
export async function writePictures(outDir: string): Promise<void> {
  const sources = await readdir(SOURCES)
  const changed = Math.max(
    ...(await Promise.all(sources.map((source) => written(join(SOURCES, source))))),
  )
  const jobs = Object.entries(pictures).map(([path, draw]) => ({ file: join(outDir, path), draw }))
  const times = await Promise.all(jobs.map(({ file }) => written(file)))
  const stale = jobs.filter((_, index) => times[index]! <= changed)
  await Promise.all(
    stale.map(async ({ file, draw }) => {
      const drawing = Buffer.from(draw())
      // The whole picture first: a build that is stopped must not leave half a file behind.
      const bytes = await (encoders[extname(file)]?.(sharp(drawing)).toBuffer() ?? drawing)
      await mkdir(dirname(file), { recursive: true })
      await writeFile(file, bytes)
    }),
  )
}
