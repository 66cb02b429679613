import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { createLogger } from '#main/node'
import { LLAMA_SLOT, type LlamaEndpoint } from '#shared/models'
import { postToServer } from './requests.ts'

/**
 * The server holds one conversation at a time. Whatever it has read of one can be put aside in a file and brought
 * back, which takes far less time than reading it again. All of it only saves time: nothing here ever fails.
 */

const logger = createLogger('[slotCache]')

export const AGENT_SLOT_FILE = 'agent-slot.bin'
const SNAPSHOT_PREFIX = 'prefix-'
const CONVERSATION_SNAPSHOT_PREFIX = 'conv-'
const KEPT_SNAPSHOTS = 2

/** What this process knows of the servers, by their addresses. A new server has a new address. */
const noted = {
  /** Whose conversation lies in the file and not in the server. */
  parked: null as string | null,
  /** Something else was in the server since its beginning was last restored. */
  parkedSince: new Set<string>(),
  used: new Set<string>(),
  firstTurn: new Set<string>(),
}

const keyOf = ({ host, port }: LlamaEndpoint): string => `${host}:${port}`

export const resetSlotCache = (): void => {
  noted.parked = null
  for (const servers of [noted.parkedSince, noted.used, noted.firstTurn]) servers.clear()
}

/** Whether the server did it; null when it can't be reached. */
const act = async (
  endpoint: LlamaEndpoint,
  action: 'save' | 'restore',
  filename: string,
  signal?: AbortSignal,
): Promise<boolean | null> => {
  try {
    const response = await postToServer(
      endpoint,
      `/slots/${LLAMA_SLOT}?action=${action}`,
      { filename },
      signal,
    )
    await response.text()
    return response.ok
  } catch {
    return null
  }
}

/** Puts the assistant's conversation aside before the server is used for something else. */
export const parkAgentSlot = async (endpoint: LlamaEndpoint): Promise<void> => {
  if (!endpoint.slotSaveDir) return
  const key = keyOf(endpoint)
  noted.parkedSince.add(key)
  if (noted.parked === key) return
  const startedAt = Date.now()
  const isSaved = await act(endpoint, 'save', AGENT_SLOT_FILE)
  if (isSaved) {
    noted.parked = key
    logger.info(`parked the agent slot in ${Date.now() - startedAt}ms`)
  } else if (isSaved === null) {
    logger.warn('could not snapshot the agent slot — its next turn will re-prefill')
  }
}

/** Brings it back, if it was put aside. */
export const restoreAgentSlot = async (endpoint: LlamaEndpoint, signal?: AbortSignal): Promise<void> => {
  if (noted.parked !== keyOf(endpoint)) return
  noted.parked = null
  const startedAt = Date.now()
  const isRestored = await act(endpoint, 'restore', AGENT_SLOT_FILE, signal)
  if (isRestored) logger.info(`restored the agent slot in ${Date.now() - startedAt}ms`)
  else if (isRestored === false) logger.warn('the server refused to restore the agent slot — re-prefilling')
  else logger.warn('could not restore the agent slot — re-prefilling')
}

const snapshotName = ({ slotSaveDir, slotSnapshotKey }: LlamaEndpoint, prefix: string, text: string) => {
  if (!slotSaveDir || !slotSnapshotKey) return null
  const digest = createHash('sha256').update(slotSnapshotKey).update('\0').update(text).digest('hex')
  return `${prefix}${digest.slice(0, 16)}.bin`
}

/** The file for what every conversation begins with. */
export const prefixSnapshotName = (endpoint: LlamaEndpoint, prefixText: string): string | null =>
  snapshotName(endpoint, SNAPSHOT_PREFIX, `warm-up\0${prefixText}`)

/** The file for a conversation, known by its first request. */
export const conversationSnapshotName = (endpoint: LlamaEndpoint, firstRequest: string): string | null =>
  firstRequest ? snapshotName(endpoint, CONVERSATION_SNAPSHOT_PREFIX, firstRequest) : null

export const snapshotExists = ({ slotSaveDir }: LlamaEndpoint, name: string): boolean =>
  slotSaveDir !== undefined && existsSync(join(slotSaveDir, name))

export const markServerUsed = (endpoint: LlamaEndpoint): void => {
  noted.used.add(keyOf(endpoint))
}

/**
 * Whether restoring the beginning of all conversations is worth it now: once for a fresh server, and once after
 * something else was in it.
 */
export const takePrefixRestoreTurn = (endpoint: LlamaEndpoint): boolean => {
  const key = keyOf(endpoint)
  if (noted.parkedSince.delete(key)) return true
  if (noted.used.has(key) || noted.firstTurn.has(key)) return false
  noted.firstTurn.add(key)
  return true
}

/** Besides the new one, only the newest of each kind is kept: they are large. */
const pruneSnapshots = async (folder: string, saved: string): Promise<void> => {
  const kind = saved.startsWith(CONVERSATION_SNAPSHOT_PREFIX) ? CONVERSATION_SNAPSHOT_PREFIX : SNAPSHOT_PREFIX
  const names = (await readdir(folder)).filter(
    (name) => name.startsWith(kind) && name.endsWith('.bin') && name !== saved,
  )
  const files = await Promise.all(
    names.map(async (name) => ({ name, changedAt: (await stat(join(folder, name))).mtimeMs })),
  )
  const old = files.sort((one, other) => other.changedAt - one.changedAt).slice(KEPT_SNAPSHOTS - 1)
  await Promise.all(old.map(({ name }) => rm(join(folder, name), { force: true })))
}

/**
 * Deletes what was put aside of conversations; with "all" also what they begin with, which holds the person's own
 * instructions.
 */
export const removeSnapshots = async (folder: string, which: 'conversations' | 'all'): Promise<void> => {
  const names = await readdir(folder).catch(() => [])
  const unwanted = names.filter(
    (name) => name.endsWith('.bin') && (which === 'all' || !name.startsWith(SNAPSHOT_PREFIX)),
  )
  // Windows keeps a file for as long as the server writes it.
  const options = { force: true, recursive: true, maxRetries: 10 }
  const removals = await Promise.allSettled(unwanted.map((name) => rm(join(folder, name), options)))
  for (const removal of removals)
    if (removal.status === 'rejected') logger.warn('could not remove a snapshot', removal.reason)
}

export const saveSnapshot = async (endpoint: LlamaEndpoint, name: string): Promise<boolean> => {
  const isSaved = await act(endpoint, 'save', name)
  if (isSaved === null) logger.warn('could not save the prefix snapshot')
  if (isSaved && endpoint.slotSaveDir)
    await pruneSnapshots(endpoint.slotSaveDir, name).catch((error: unknown) =>
      logger.warn('could not prune old prefix snapshots', error),
    )
  return isSaved === true
}

export const restoreSnapshot = async (
  endpoint: LlamaEndpoint,
  name: string,
  signal?: AbortSignal,
): Promise<boolean> => {
  const isRestored = await act(endpoint, 'restore', name, signal)
  if (isRestored === null) logger.warn('could not restore the prefix snapshot')
  return isRestored === true
}
