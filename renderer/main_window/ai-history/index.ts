/** What the assistant did for the person: the list, its sessions and their pages. */
export { historySignOut } from './ai-history-store.ts'
export { historyRoutes } from './routes.ts'
