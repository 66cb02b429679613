import type { Ref } from './accessibility-bus.ts'

/**
 * An element's numbers hold its whole address, so that they still name it after the process that read it
 * was started again. The first tells what kind of address follows.
 */
const WINDOW = 0
const ELEMENT = 1
const BYTES_PER_NUMBER = 6
const commonPath = '/org/a11y/atspi/accessible/'

export const idsOfWindow = (window: number): readonly number[] => [WINDOW, window]

export const idsOfRef = ({ program, path }: Ref): readonly number[] => {
  const short = path.startsWith(commonPath) ? path.slice(commonPath.length) : path
  const bytes = Buffer.from(`${program} ${short}`)
  const numbers = Array.from({ length: Math.ceil(bytes.length / BYTES_PER_NUMBER) }, (_, at) => {
    const part = bytes.subarray(at * BYTES_PER_NUMBER, (at + 1) * BYTES_PER_NUMBER)
    return part.readUIntBE(0, part.length)
  })
  return [ELEMENT, bytes.length, ...numbers]
}

/** What the numbers name; null when they aren't ours. */
export const readIds = (ids: readonly number[]): { window: number } | { ref: Ref } | null => {
  const [kind, first, ...numbers] = ids
  if (first === undefined) return null
  if (kind === WINDOW) return { window: first }
  if (kind !== ELEMENT) return null
  const bytes = Buffer.alloc(first)
  numbers.forEach((number, at) => {
    const start = at * BYTES_PER_NUMBER
    const length = Math.min(BYTES_PER_NUMBER, first - start)
    if (length > 0) bytes.writeUIntBE(number, start, length)
  })
  const [program = '', short = ''] = bytes.toString().split(' ')
  return { ref: { program, path: short.startsWith('/') ? short : commonPath + short } }
}
