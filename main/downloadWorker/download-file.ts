import { rename } from 'node:fs/promises'
import { join } from 'node:path'
import { getUrlFileName, isPlainFileName } from '#shared/files'
import { checkFile } from './check-file.ts'
import { PartialFile } from './partial-file.ts'
import type { FileDownload } from './protocol.ts'
import { type Report, type TransferTools, transfer } from './transfer.ts'

/** Fetches one file. What a failure leaves of it is where the next try begins. */
export const downloadFile = async (
  tools: TransferTools,
  { url, folder, fileName, sha256, maxBytes }: FileDownload,
  report: Report,
  signal: AbortSignal,
): Promise<void> => {
  const name = fileName || getUrlFileName(url)
  if (!isPlainFileName(name)) throw new Error(`This is no name for a file: "${name}"`)
  const target = join(folder, name)
  const file = new PartialFile(`${target}.part`)
  report({ status: 'download', file: url })
  try {
    await transfer(tools, { url: new URL(url), file, maxBytes, report, signal })
    await checkFile(file, sha256, report)
    signal.throwIfAborted()
  } catch (error) {
    if (signal.aborted) await file.delete()
    throw error
  }
  report({ status: 'done', file: url })
  await rename(file.path, target)
  await file.forgetOrigin()
}
