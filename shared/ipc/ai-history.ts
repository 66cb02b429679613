import type { AiHistoryPage, AiHistoryQuery, AiHistorySession, ProjectChatStats } from '#shared/ai-history'

/** Whether the person's file was written; "cancelled" when they chose no place for it. */
export type ExportOutcome = 'exported' | 'cancelled' | 'failed'

/** All of them concern the user who is signed in now. What changes is told by `ai-history-changed`. */
interface AiHistoryRequests {
  'ai-history-page': (query: AiHistoryQuery) => AiHistoryPage
  'ai-history-session': (id: string) => AiHistorySession | null
  /** Sessions that could not be stored so far, as on a full disk. */
  'ai-history-unstored': () => readonly string[]
  'ai-history-delete': (ids: readonly string[]) => void
  'ai-history-favorite': (id: string, isFavorite: boolean) => void
  'ai-history-rename': (id: string, title: string) => void
  'ai-history-clear': () => void
  /** All of it, or one session. */
  'ai-history-export': (id?: string) => ExportOutcome
  'ai-history-viewed': (id: string) => void
  /** Figures of each project's chats, by the project's id. */
  'ai-history-project-stats': () => Readonly<Record<string, ProjectChatStats>>
  'ai-history-project-viewed': (projectId: string) => void
}

interface AiHistoryMessagesToWindows {
  /** The history has changed: who shows some of it loads it again. */
  'ai-history-changed': () => void
}

export interface AiHistoryChannels {
  requests: AiHistoryRequests
  toWindows: AiHistoryMessagesToWindows
}
