import { styled } from 'styled-components'
import { useShownRequestStore } from '#renderer/context'
import { TeachAsSkillButton } from '#renderer/extensions/teaching'
import { useWorkflowStore } from '#renderer/workflow/store'
import { publish } from '#shared/events'

const Place = styled.div`
  display: flex;
  justify-content: center;
`

/** Offers to keep what the assistant has just done as a skill. */
export const TeachRun = () => {
  const continued = useShownRequestStore((state) => state.continueFromSession)
  const activeSessionId = useWorkflowStore((state) => state.activeSessionId)
  const isDone = useWorkflowStore(({ status }) => status.status === 'completed')
  const sessionId = continued?.id ?? activeSessionId
  if (!sessionId || !(isDone || continued)) return null
  return (
    <Place>
      <TeachAsSkillButton
        hasText
        sessionId={sessionId}
        onNavigate={(path) => publish('navigateTo', { path })}
      />
    </Place>
  )
}
