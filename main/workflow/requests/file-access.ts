import { open, readdir } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import type { WorkflowHostCalls } from '#main/workflowWorker'

type FileAccess = ReturnType<WorkflowHostCalls['ask-file-access']>

/** Only who may read everything may read these. */
const PRIVACY_RECORDS = 'Library/Application Support/com.apple.TCC/TCC.db'

const codeOf = (error: unknown) => (error as NodeJS.ErrnoException).code

const hasFullDiskAccess = async (): Promise<boolean> => {
  for (const root of [homedir(), '/'])
    try {
      await (await open(join(root, PRIVACY_RECORDS))).close()
      return true
    } catch (error) {
      if (codeOf(error) !== 'ENOENT') return false
    }
  return false
}

/** macOS lets a program read some folders only once the person has allowed it; other systems always do. */
export const checkFileAccess = async (folder: string, platform: NodeJS.Platform): Promise<FileAccess> => {
  if (platform !== 'darwin') return { granted: true, fullDiskAccess: false }
  if (await hasFullDiskAccess()) return { granted: true, fullDiskAccess: true }
  const isRefused = await readdir(folder).then(
    () => false,
    (error: unknown) => ['EPERM', 'EACCES'].includes(codeOf(error) ?? ''),
  )
  return { granted: !isRefused, fullDiskAccess: false }
}
