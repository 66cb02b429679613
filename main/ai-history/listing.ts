import {
  type AiHistoryPage,
  type AiHistoryQuery,
  type AiHistorySession,
  type AiHistorySessionSummary,
  isAiHistorySessionUnread,
  type ProjectChatStats,
} from '#shared/ai-history'
import { cutShort } from '#shared/lib'

const PREVIEW_CHARACTERS = 160
const markdownSigns = /[#*`_~>]/g

const previewOf = (text: string): string =>
  cutShort(text.replace(markdownSigns, '').trim(), PREVIEW_CHARACTERS)

export const toSummary = (session: AiHistorySession): AiHistorySessionSummary => {
  const { id, title, source, createdAt, updatedAt, isComplete, favorite = false, messages } = session
  const { taskType, workflowPlan = [], projectId } = session.metadata
  const answer = messages.findLast(({ role }) => role === 'assistant')
  return {
    id,
    title,
    source,
    taskType,
    createdAt,
    updatedAt,
    isComplete,
    favorite,
    messageCount: messages.filter(({ role }) => role !== 'system').length,
    preview: previewOf(answer?.content ?? ''),
    hasPlan: workflowPlan.length > 0,
    projectId,
    unread: isAiHistorySessionUnread(session),
  }
}

export const compareTimes = (time = '', otherTime = ''): number => {
  if (time === otherTime) return 0
  return time < otherTime ? -1 : 1
}

/** Gives one page of the sessions that pass the query, the last changed first. */
export const findPage = (sessions: readonly AiHistorySession[], query: AiHistoryQuery): AiHistoryPage => {
  const { source, taskType, favoritesOnly, projectId, limit } = query
  const words = query.query?.trim().toLowerCase() ?? ''
  const has = (text: string) => text.toLowerCase().includes(words)
  const found = sessions
    .filter(
      (session) =>
        (!favoritesOnly || session.favorite) &&
        (!projectId || session.metadata.projectId === projectId) &&
        (!source || session.source === source) &&
        (!taskType || session.metadata.taskType === taskType) &&
        (!words || has(session.title) || session.messages.some(({ content }) => has(content))),
    )
    .sort((one, other) => compareTimes(other.updatedAt, one.updatedAt))
  const offset = Math.max(0, query.offset)
  const items = found.slice(offset, offset + Math.max(0, limit)).map(toSummary)
  return { items, total: found.length, offset, limit }
}

/** Counts the sessions of each project that has some. */
export const projectStatsOf = (
  sessions: readonly AiHistorySession[],
): Readonly<Record<string, ProjectChatStats>> => {
  const stats = new Map<string, ProjectChatStats>()
  for (const session of sessions) {
    const { projectId } = session.metadata
    if (!projectId) continue
    const { chatCount, unreadCount, lastChatAt } = stats.get(projectId) ?? {
      chatCount: 0,
      unreadCount: 0,
      lastChatAt: '',
    }
    const isLater = session.updatedAt > lastChatAt
    stats.set(projectId, {
      chatCount: chatCount + 1,
      unreadCount: unreadCount + Number(isAiHistorySessionUnread(session)),
      lastChatAt: isLater ? session.updatedAt : lastChatAt,
    })
  }
  return Object.fromEntries(stats)
}
