import { strToU8, type Zippable, zipSync } from 'fflate'

/** Packs texts below a folder. The same texts always make the same archive, so that nothing seems new. */
export const packFolder = (texts: Readonly<Record<string, string>>, folder: string): Buffer => {
  const inside = Object.entries(texts).filter(([path]) => path.startsWith(folder))
  const files: Zippable = Object.fromEntries(
    inside.map(([path, text]) => [
      path.slice(folder.length),
      [strToU8(text), { mtime: new Date(2026, 0, 1) }],
    ]),
  )
  return Buffer.from(zipSync(files))
}
