import { AiHistorySessionCard, useRecentAiHistory } from '#renderer/ai-history'
import { selectLiveSessionId, useWorkflowStore } from '#renderer/workflow/store'
import { RecentSection } from './recent-section.tsx'

const SHOWN = 3

/** What the assistant did last, and what it is doing. */
export const RecentAiHistorySection = () => {
  const items = useRecentAiHistory(SHOWN)
  const liveId = useWorkflowStore(selectLiveSessionId)
  return (
    <RecentSection
      name="history"
      icon="history"
      to="/ai-history"
      items={items}
      renderItem={(session) => (
        <AiHistorySessionCard key={session.id} session={session} isLive={session.id === liveId} />
      )}
    />
  )
}
