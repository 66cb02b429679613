import { readFileSync } from 'node:fs'
import fs from 'node:fs/promises'
import { patiently } from './patiently.ts'
import { writeFileAtomic } from './write-file-atomic.ts'

const isMissing = (error: unknown) => (error as NodeJS.ErrnoException).code === 'ENOENT'

/** One JSON document on disk. Reading answers `undefined` when it was never written. */
export class JsonFile {
  readonly path: string

  constructor(path: string) {
    this.path = path
  }

  readSync(): unknown {
    try {
      return JSON.parse(readFileSync(this.path, 'utf8'))
    } catch (error) {
      if (isMissing(error)) return undefined
      throw error
    }
  }

  async read(): Promise<unknown> {
    try {
      return JSON.parse(await patiently(() => fs.readFile(this.path, 'utf8')))
    } catch (error) {
      if (isMissing(error)) return undefined
      throw error
    }
  }

  write(value: unknown): Promise<void> {
    return writeFileAtomic(this.path, JSON.stringify(value ?? null))
  }
}
