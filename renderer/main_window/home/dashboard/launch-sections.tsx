import { styled } from 'styled-components'
import { ConnectionRestrictedBanner } from '#renderer/controls/hub-status'
import { selectInterests, useCurrentUserStore } from '#renderer/session'
import { ControlSection } from './launch/control-section.tsx'
import { separatePart } from './separate-part.tsx'
import { SuggestionSections } from './suggestions/suggestion-sections.tsx'

const RecordWorkflowCallout = separatePart(
  async () => (await import('./record-workflow-callout.tsx')).RecordWorkflowCallout,
)
const HomeProjectsSection = separatePart(
  async () => (await import('./recent-work/home-projects-section.tsx')).HomeProjectsSection,
)
const HomeScheduledTasksSection = separatePart(
  async () => (await import('./recent-work/home-scheduled-tasks-section.tsx')).HomeScheduledTasksSection,
)
const RecentAiHistorySection = separatePart(
  async () => (await import('./recent-work/recent-ai-history-section.tsx')).RecentAiHistorySection,
)

const Sections = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
`

/** What stands for itself keeps more distance than the ways to begin do among themselves. */
const RecentWork = styled.div`
  display: flex;
  flex-direction: column;
  gap: 2.25rem;
  margin-top: 1.25rem;
`

/** Everything that can be begun or gone on with from here. What stands in the banner works on this computer only. */
export const HomeLaunchSections = ({ isRemote }: { isRemote: boolean }) => (
  <Sections>
    <ControlSection isRemote={isRemote} />
    <ConnectionRestrictedBanner isRestricted={isRemote} borderless>
      <SuggestionSections interests={useCurrentUserStore(selectInterests)} />
      <RecordWorkflowCallout />
      <RecentWork>
        <HomeProjectsSection />
        <HomeScheduledTasksSection />
        <RecentAiHistorySection />
      </RecentWork>
    </ConnectionRestrictedBanner>
  </Sections>
)
