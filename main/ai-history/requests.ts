import { join } from 'node:path'
import type { App, IpcMainInvokeEvent } from 'electron'
import { createLogger, writeFileAtomic } from '#main/node'
import { chooseToSave, type SaveDialog } from '#main/shell/computer'
import { handleIpcInvoke } from '#main/shell/ipc'
import { exportFileName } from '#shared/files'
import type { ExportOutcome } from '#shared/ipc'
import { AiHistoryService } from './ai-history-service.ts'
import { type FindRunBySession, MissingSessions } from './missing-sessions.ts'

interface RequestParts {
  readonly history: AiHistoryService
  readonly dialog: SaveDialog
  readonly app: Pick<App, 'getPath'>
  /** Removes what else is kept of these sessions; null stands for all of them. */
  readonly forgetConversations: (sessionIds: readonly string[] | null) => Promise<void>
  readonly findRunBySession: FindRunBySession
}

const logger = createLogger('[AiHistory]:')

/** Shows windows the history of the user who is signed in, and changes it for them. */
export const registerHistoryRequests = ({
  history,
  dialog,
  app,
  forgetConversations,
  findRunBySession,
}: RequestParts): void => {
  const missing = new MissingSessions(history, findRunBySession)
  const exportHistory = async ({ sender }: IpcMainInvokeEvent, id?: string): Promise<ExportOutcome> => {
    await history.ensureLoaded()
    const session = id === undefined ? null : history.getSession(id)
    if (session === undefined) return 'failed'
    const lines = session ? [AiHistoryService.sessionToJsonlLine(session)] : history.toJsonl()
    const name = exportFileName(session ?? { title: '', createdAt: new Date().toISOString() })
    const filePath = await chooseToSave(dialog, sender, {
      defaultPath: join(app.getPath('documents'), name),
      filters: [{ name: 'JSONL', extensions: ['jsonl'] }],
    })
    if (!filePath) return 'cancelled'
    await writeFileAtomic(filePath, async (file) => {
      for (const line of lines) await file.writeFile(line)
    })
    return 'exported'
  }

  handleIpcInvoke('ai-history-page', async (_event, query) => {
    await history.ensureLoaded()
    return history.getPage(query)
  })
  handleIpcInvoke('ai-history-session', async (_event, id) => {
    await history.ensureLoaded()
    const session = history.getSession(id)
    if (!session) missing.note(id).catch((error: unknown) => logger.error('A missing session:', error))
    return session ?? null
  })
  handleIpcInvoke('ai-history-unstored', () => history.unstoredSessionIds)
  handleIpcInvoke('ai-history-project-stats', async () => {
    await history.ensureLoaded()
    return history.getProjectStats()
  })
  handleIpcInvoke('ai-history-delete', async (_event, ids) => {
    await history.deleteSessions(ids)
    await forgetConversations(ids)
  })
  handleIpcInvoke('ai-history-favorite', async (_event, id, isFavorite) => {
    await history.setFavorite(id, isFavorite)
  })
  handleIpcInvoke('ai-history-rename', async (_event, id, title) => {
    await history.renameSession(id, title)
  })
  handleIpcInvoke('ai-history-clear', async () => {
    await history.clearAll()
    await forgetConversations(null)
  })
  handleIpcInvoke('ai-history-viewed', async (_event, id) => {
    await history.markViewed(id)
  })
  handleIpcInvoke('ai-history-project-viewed', async (_event, projectId) => {
    await history.markProjectViewed(projectId)
  })
  handleIpcInvoke('ai-history-export', (event, id) =>
    exportHistory(event, id).catch((error: unknown) => {
      logger.error('The history could not be exported:', error)
      return 'failed' as const
    }),
  )
}
