import { rmSync } from 'node:fs'
import { createLogger } from '#main/node'
import { downloadArchive, type StagingFolders } from './download-archive.ts'
import { downloadFile } from './download-file.ts'
import { HttpClient } from './http-client.ts'
import type { ArchiveDownload, DownloadMessage, DownloadRequest, FileDownload } from './protocol.ts'
import { spaceIn } from './space-error.ts'
import type { Report, TransferTools } from './transfer.ts'

const logger = createLogger('[downloadWorker]:')

/** Carries out the requests of the worker's owner, any number side by side. */
export class DownloadService {
  readonly #post: (message: DownloadMessage) => void
  readonly #tools: TransferTools
  readonly #running = new Map<string, AbortController>()
  readonly #stagingFolders: StagingFolders = new Set()

  constructor(post: (message: DownloadMessage) => void, tools: TransferTools = { client: new HttpClient() }) {
    this.#post = post
    this.#tools = tools
  }

  /** Settles when the download that was asked for has ended, however it did. */
  async receive(request: DownloadRequest): Promise<void> {
    const { requestId } = request
    if (request.type === 'cancel') {
      const running = this.#running.get(requestId)
      if (running) logger.info(`Cancelling download ${requestId}`)
      running?.abort()
      return
    }
    const control = new AbortController()
    this.#running.set(requestId, control)
    try {
      await this.#download(request, control.signal)
      this.#post({ type: 'done', requestId })
    } catch (error) {
      if (control.signal.aborted) {
        logger.info(`Download cancelled ${requestId}`)
        this.#post({ type: 'cancelled', requestId })
      } else {
        logger.error('Download failed:', error)
        this.#post({ type: 'error', requestId, message: (error as Error).message, space: spaceIn(error) })
      }
    } finally {
      this.#running.delete(requestId)
    }
  }

  /** Deletes what unfinished archives left, without waiting for anything: the process is about to end. */
  cleanUp(): void {
    for (const folder of this.#stagingFolders) {
      logger.info(`Cleaning up active download staging dir: ${folder}`)
      try {
        rmSync(folder, { recursive: true, force: true })
      } catch (error) {
        logger.warn('Failed to cleanup staging dir on exit:', error)
      }
    }
  }

  #download(request: FileDownload | ArchiveDownload, signal: AbortSignal): Promise<void> {
    const { requestId } = request
    const report: Report = (progress) => this.#post({ type: 'progress', requestId, progress })
    return request.type === 'download-file'
      ? downloadFile(this.#tools, request, report, signal)
      : downloadArchive(this.#tools, request, { report, signal, stagingFolders: this.#stagingFolders })
  }
}
