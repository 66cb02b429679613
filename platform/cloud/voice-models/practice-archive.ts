import { gzipSync } from 'node:zlib'

const BLOCK = 512

/**
 * An archive as those of real voice models, with next to nothing in it. The recogniser of this machine, which
 * stands in for the one that such a model is for, knows it by the name of its folder.
 */
export const practiceArchive = (): Buffer => {
  const text = Buffer.from('For the speech recogniser of this machine, which brings its own model.\n')
  const head = Buffer.alloc(BLOCK)
  const write = (value: string, at: number) => head.write(value, at, 'latin1')
  write('practice-model/README', 0)
  write('0000644\0', 100)
  write(`${text.length.toString(8).padStart(11, '0')}\0`, 124)
  write('00000000000\0', 136)
  write('        0', 148)
  write('ustar\x0000', 257)
  const sum = head.reduce((total, byte) => total + byte, 0)
  write(`${sum.toString(8).padStart(6, '0')}\0 `, 148)
  return gzipSync(Buffer.concat([head, text, Buffer.alloc(BLOCK - text.length), Buffer.alloc(2 * BLOCK)]))
}
