import { open, readdir, readFile, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { createLogger, getFreeSpaceMb, METRICS_FOLDER, STAGING_SUFFIX, writeFileAtomic } from '#main/node'
import type { ModelDescriptor } from '#shared/models'
import { isProjectorFileName } from './descriptors.ts'

const logger = createLogger('[ModelDownloadManager]:')
/** Says how long a model's file was when it had come. */
const RECEIPT = 'received.json'
const FORMAT_MARK = 'GGUF'

const beginningOf = async (path: string, length: number): Promise<string> => {
  const file = await open(path)
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, 0)
    return buffer.toString('latin1', 0, bytesRead)
  } finally {
    await file.close()
  }
}

/** What lets the model in this folder see pictures; null when it can't. */
export const resolveProjectorPath = async (folder: string): Promise<string | null> => {
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => [])
  const projector = entries.find((entry) => entry.isFile() && isProjectorFileName(entry.name))
  return projector ? join(folder, projector.name) : null
}

/** The files of all models, a folder for each. */
export class ModelFiles {
  readonly cacheDir: string

  constructor(cacheDir: string) {
    this.cacheDir = cacheDir
  }

  folderOf({ modelPath }: ModelDescriptor): string {
    return join(this.cacheDir, modelPath)
  }

  fileOf(model: ModelDescriptor): string {
    return join(this.folderOf(model), model.validationFile)
  }

  /** Whether the model is here, as far as that can be told without reading gigabytes. */
  async isHere(model: ModelDescriptor): Promise<boolean> {
    try {
      const { size } = await stat(this.fileOf(model))
      const expected = await this.#receivedSize(model)
      return (
        (expected === null || size === expected) &&
        (await beginningOf(this.fileOf(model), FORMAT_MARK.length)) === FORMAT_MARK
      )
    } catch {
      return false
    }
  }

  /** Notes that a model has come whole. Fails with what isn't one, such as the page of a hotel's network. */
  async accept(model: ModelDescriptor): Promise<void> {
    const { size } = await stat(this.fileOf(model))
    await writeFileAtomic(join(this.folderOf(model), RECEIPT), JSON.stringify({ size }))
    if (await this.isHere(model)) return
    await rm(this.fileOf(model), { force: true })
    throw new Error(`What came for ${model.id} is no model`)
  }

  /** How much of the model's file is here from a download that broke off, in MiB. */
  async partialSizeMb(model: ModelDescriptor): Promise<number> {
    const partial = await stat(`${this.fileOf(model)}.part`).catch(() => null)
    return (partial?.size ?? 0) / 1024 ** 2
  }

  async freeSpaceMb(): Promise<number | null> {
    return getFreeSpaceMb(this.cacheDir)
  }

  async delete(model: ModelDescriptor): Promise<void> {
    await rm(this.folderOf(model), { recursive: true, force: true })
  }

  /** Deletes every model but these. False when one couldn't be deleted. */
  async deleteAllBut(modelFolders: ReadonlySet<string>): Promise<boolean> {
    let isDone = true
    const entries = await readdir(this.cacheDir, { withFileTypes: true }).catch(() => [])
    for (const entry of entries) {
      const { name } = entry
      // The folder of metrics holds no model, and the others are downloads that are under way.
      const isModel = entry.isDirectory() && name !== METRICS_FOLDER && !name.endsWith(STAGING_SUFFIX)
      if (!isModel || modelFolders.has(name)) continue
      await rm(join(this.cacheDir, name), { recursive: true, force: true }).catch((error: unknown) => {
        isDone = false
        logger.error(`Failed to delete model ${name}:`, error)
      })
    }
    return isDone
  }

  async #receivedSize(model: ModelDescriptor): Promise<number | null> {
    try {
      const { size } = JSON.parse(await readFile(join(this.folderOf(model), RECEIPT), 'utf8'))
      return typeof size === 'number' ? size : null
    } catch {
      return null
    }
  }
}
