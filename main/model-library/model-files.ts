import { createHash } from 'node:crypto'
import { open, readdir, readFile, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { createLogger, getFreeSpaceMb, METRICS_FOLDER, STAGING_SUFFIX, writeFileAtomic } from '#main/node'
import type { ModelDescriptor } from '#shared/models'
import { isProjectorFileName } from './descriptors.ts'

const logger = createLogger('[ModelDownloadManager]:')
/** Tells what a model's file was like when it had come. */
const RECEIPT = 'received.json'
const FORMAT_MARK = 'GGUF'
/** A model can't be loaded when its beginning is damaged, and that much is read at once. */
const BEGINNING_BYTES = 1024 * 1024

interface Receipt {
  readonly size: number
  /** The digest of the file's beginning. */
  readonly beginning: string
}

/** Fails with a file that is no model. */
const describeFile = async (path: string): Promise<Receipt> => {
  const file = await open(path)
  try {
    const { size } = await file.stat()
    const { buffer, bytesRead } = await file.read(Buffer.alloc(Math.min(size, BEGINNING_BYTES)), 0)
    const beginning = buffer.subarray(0, bytesRead)
    if (!beginning.toString('latin1', 0, FORMAT_MARK.length).startsWith(FORMAT_MARK))
      throw new Error('This is no model')
    return { size, beginning: createHash('sha256').update(beginning).digest('hex') }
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
      const [present, received] = [await describeFile(this.fileOf(model)), await this.#readReceipt(model)]
      // Without a receipt somebody has put the model here.
      return !received || (present.size === received.size && present.beginning === received.beginning)
    } catch {
      return false
    }
  }

  /** Notes that a model has come whole. Fails with what isn't one, such as the page of a hotel's network. */
  async accept(model: ModelDescriptor): Promise<void> {
    let receipt: Receipt
    try {
      receipt = await describeFile(this.fileOf(model))
    } catch (error) {
      await rm(this.fileOf(model), { force: true })
      throw new Error(`What came for ${model.id} can't be used: ${(error as Error).message}`, {
        cause: error,
      })
    }
    const path = join(this.folderOf(model), RECEIPT)
    try {
      await writeFileAtomic(path, JSON.stringify(receipt))
    } catch (error) {
      logger.warn('What a model was like when it came could not be noted:', error)
      // That of an earlier file would make this one pass for damaged.
      await rm(path, { force: true })
    }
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

  async #readReceipt(model: ModelDescriptor): Promise<Receipt | null> {
    try {
      return JSON.parse(await readFile(join(this.folderOf(model), RECEIPT), 'utf8'))
    } catch {
      return null
    }
  }
}
