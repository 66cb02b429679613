/** What the assistant did for the person: the list, its sessions and their pages. */
export { historySignOut } from './ai-history-store.ts'
export { historyRoutes } from './routes.ts'
export { AiHistorySessionCard } from './session-card.tsx'
export { useRecentAiHistory } from './use-recent-ai-history.ts'
