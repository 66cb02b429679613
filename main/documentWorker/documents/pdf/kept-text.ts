import { strFromU8, strToU8, unzlibSync, zlibSync } from 'fflate'
import { LONGEST_TEXT } from '../../longest-text.ts'

/** What a PDF of ours was made from. */
export interface KeptText {
  readonly markdown: string
  readonly title?: string
}

const KEY = '/NorvantaText'
const kept = new RegExp(`^${KEY} <([0-9a-f]*)>>>\\nendobj\\nxref\\n[^%]*%%EOF\\s*$`)

/** Latin letters stand for bytes here, so that places in the text are places in the file. */
const latin = (bytes: Uint8Array): string =>
  Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('latin1')

/**
 * Adds the text to the file's description of itself, in the way in which PDF files are changed: behind what is
 * there. A file that is built otherwise than expected stays as it is.
 */
export const keepText = (pdf: Uint8Array, text: KeptText): Uint8Array => {
  const file = latin(pdf)
  const end = file.slice(file.lastIndexOf('trailer'))
  const [, size] = /\/Size (\d+)/.exec(end) ?? []
  const [, root] = /\/Root (\d+ \d+ R)/.exec(end) ?? []
  const [, info] = /\/Info (\d+) 0 R/.exec(end) ?? []
  const [, previous] = /startxref\s+(\d+)/.exec(end) ?? []
  const start = file.lastIndexOf(`\n${info} 0 obj`)
  if (!size || !root || !previous || start < 0) return pdf
  const object = file.slice(start, file.indexOf('endobj', start))
  const description = object.slice(object.indexOf('<<') + 2, object.lastIndexOf('>>'))
  const packed = Buffer.from(zlibSync(strToU8(JSON.stringify(text)))).toString('hex')
  const before = file.endsWith('\n') ? '' : '\n'
  const added = `${before}${size} 0 obj\n<<${description} ${KEY} <${packed}>>>\nendobj\n`
  const place = `${pdf.length + before.length}`.padStart(10, '0')
  const table = `xref\n${size} 1\n${place} 00000 n \ntrailer\n<</Size ${Number(size) + 1} /Root ${root} /Info ${size} 0 R /Prev ${previous}>>\nstartxref\n${pdf.length + added.length}\n%%EOF\n`
  return Buffer.concat([pdf, Buffer.from(added + table, 'latin1')])
}

/** Null for files of others, and for those that somebody has changed since. */
export const keptText = (pdf: Uint8Array): KeptText | null => {
  const file = latin(pdf)
  const at = file.lastIndexOf(KEY)
  const [, packed] = (at >= 0 && kept.exec(file.slice(at))) || []
  if (!packed) return null
  try {
    // What unpacks to more than this is cut, and read as a file of others.
    const out = new Uint8Array(3 * LONGEST_TEXT)
    const text = strFromU8(unzlibSync(Buffer.from(packed, 'hex'), { out }))
    const { markdown, title } = JSON.parse(text) as Partial<KeptText>
    return typeof markdown === 'string' ? { markdown, ...(typeof title === 'string' && { title }) } : null
  } catch {
    return null
  }
}
