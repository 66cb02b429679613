/** Sessions of the history for pages that show only some of them. */
export { AiHistorySessionCard } from '../session-card.tsx'
export { SessionView } from './session-page.tsx'
