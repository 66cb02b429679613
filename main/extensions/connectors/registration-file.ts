import { mkdir, readdir, readFile } from 'node:fs/promises'
import { createLogger, writeFileAtomic } from '#main/node'
import { DEFAULT_MCP_ACTIVATION, type McpServerRegistration } from '#shared/extensions'
import { isRecord, messageOf } from '#shared/lib'

const logger = createLogger('[McpService]:')

/** The registration in a file; null for one that isn't there or holds none. */
export const parseConfig = async (path: string): Promise<McpServerRegistration | null> => {
  let read: unknown
  try {
    read = JSON.parse(await readFile(path, 'utf8'))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT')
      logger.warn(`Failed to parse config ${path}`, messageOf(error))
    return null
  }
  if (!isRecord(read) || typeof read.id !== 'string' || typeof read.name !== 'string') return null
  if (!read.id || !read.name) return null
  return {
    ...(read as unknown as McpServerRegistration),
    cachedTools: (read.cachedTools as McpServerRegistration['cachedTools']) ?? [],
    connectionStatus: (read.connectionStatus as McpServerRegistration['connectionStatus']) ?? 'unknown',
    activation: read.activation === 'auto' ? 'auto' : DEFAULT_MCP_ACTIVATION,
  }
}

export const writeConfig = (path: string, registration: McpServerRegistration): Promise<void> =>
  writeFileAtomic(path, JSON.stringify(registration, null, 2))

/** The ids of the servers whose files are in a folder, which is made when it isn't there. */
export const registeredIds = async (folder: string): Promise<readonly string[]> => {
  await mkdir(folder, { recursive: true })
  const entries = await readdir(folder, { withFileTypes: true })
  return entries.flatMap((entry) =>
    entry.isFile() && entry.name.endsWith('.json') ? [entry.name.slice(0, -'.json'.length)] : [],
  )
}
