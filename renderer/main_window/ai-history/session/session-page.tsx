import { type ReactNode, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { ToolbarPageContainer } from '#renderer/design-system/page'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { invokeFromRenderer, useAnswer } from '#renderer/messaging'
import { useWayUp } from '#renderer/navigation'
import { CurrentTurn, RunAttention } from '#renderer/workflow/thread'
import { type AiHistorySession, isAiHistorySessionUnread } from '#shared/ai-history'
import { fetchAiHistorySession } from '../ai-history-store.ts'
import { AiHistoryChatComposer } from './chat-composer.tsx'
import { Message } from './message.tsx'
import { ProjectNotice } from './project-notice.tsx'
import { ScheduledTaskNotice } from './scheduled-task-notice.tsx'
import { RunHeader, SessionHeader } from './session-header.tsx'
import { useSessionRun } from './use-session-run.ts'
import { WorkflowTimeline } from './workflow-timeline.tsx'

const Timeline = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  width: 100%;
  max-width: 52rem;
  padding: 1.5rem;
`

/** The session as it is now; undefined until it is known, null when there is none. */
const useSession = (id: string): AiHistorySession | null | undefined =>
  useAnswer('ai-history-changed', () => fetchAiHistorySession(id).catch(() => null), id)

/** What somebody asked for, and what the model wrote. */
const Messages = ({ session }: { session: AiHistorySession }) =>
  session.messages
    .filter(({ role }) => role !== 'system')
    .map((message, index) => (
      <Message
        key={message.id}
        message={message}
        // It was given with the first request.
        task={index === 0 ? session.metadata : undefined}
      />
    ))

/** A run is stored a moment after it has ended. */
const STORING_MS = 2000

/** Whether something holds, and has for a while. */
const useHasLasted = (holds: boolean): boolean => {
  const [hasLasted, setHasLasted] = useState(false)
  useEffect(() => {
    setHasLasted(false)
    if (!holds) return
    const timer = setTimeout(() => setHasLasted(true), STORING_MS)
    return () => clearTimeout(timer)
  }, [holds])
  return holds && hasLasted
}

interface SessionViewProps {
  sessionId: string
  /** Back to the list that leads here. */
  onLeave(): void
  /** Shown when there is no such session, and no run that would make one. */
  missing: ReactNode
}

/** A session, or the run that is about to become one. It can be gone on with if the assistant worked in it. */
export const SessionView = ({ sessionId, onLeave, missing }: SessionViewProps) => {
  const session = useSession(sessionId)
  const { isOwn, isLive } = useSessionRun(sessionId)
  const isWorkflow = session?.source === 'workflow'
  const isMissing = useHasLasted(session === null && !isLive)
  useEffect(() => {
    if (session && isAiHistorySessionUnread(session))
      invokeFromRenderer('ai-history-viewed', session.id).catch((error: unknown) =>
        console.error('A session still counts as new:', error),
      )
  }, [session])

  if (session === undefined) return <LoadingScreen />
  if (session === null && !isLive) return isMissing || !isOwn ? missing : <LoadingScreen />
  const projectId = session?.metadata.projectId
  return (
    <ToolbarPageContainer>
      {session ? (
        <SessionHeader session={session} isLive={isLive} onLeave={onLeave} />
      ) : (
        <RunHeader onLeave={onLeave} />
      )}
      <Timeline>
        {projectId && <ProjectNotice projectId={projectId} />}
        <ScheduledTaskNotice sessionId={sessionId} />
        {/* A run is stored once it has done something. */}
        {!session && (
          <>
            <RunAttention />
            <CurrentTurn />
          </>
        )}
        {session && (isWorkflow ? <WorkflowTimeline session={session} /> : <Messages session={session} />)}
      </Timeline>
      {(isWorkflow || !session) && <AiHistoryChatComposer sessionId={sessionId} isBusy={isLive} />}
    </ToolbarPageContainer>
  )
}

/** One session of the history. */
export const SessionPage = () => {
  const { t } = useTranslation()
  const { sessionId = '' } = useParams()
  const leave = useWayUp('/ai-history')
  return (
    <SessionView
      key={sessionId}
      sessionId={sessionId}
      onLeave={leave}
      missing={
        <EmptyState fullHeight icon="history" iconSize={48} title={t('common:aiHistory.session.missing')}>
          <Button $color="secondary" $size="small" onClick={leave}>
            {t('common:aiHistory.title')}
          </Button>
        </EmptyState>
      }
    />
  )
}
