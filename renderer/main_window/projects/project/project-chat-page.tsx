import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useParams } from 'react-router'
import { SessionView } from '#renderer/ai-history/session'
import { useWayUp } from '#renderer/navigation'
import { projectPath, takeBackRequest } from '#renderer/projects/store'
import { useWorkflowStore } from '#renderer/workflow/store'
import { publish } from '#shared/events'

/** Leads back from a chat of which nothing was kept. */
const Gone = ({ projectId, sessionId }: { projectId: string; sessionId: string }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, whoever renders it
  useEffect(() => {
    const { status } = useWorkflowStore.getState().status
    const isStopped = status === 'terminated' || status === 'canceled'
    if (!isStopped) publish('alertError', { message: t('common:projects.detail.startFailed') })
    takeBackRequest(projectId, sessionId)
    void navigate(projectPath(projectId), { replace: true })
  }, [])
  return null
}

/** One chat of a project. */
export const ProjectChatPage = () => {
  const { projectId = '', sessionId = '' } = useParams()
  const leave = useWayUp(projectPath(projectId))
  return (
    <SessionView
      key={sessionId}
      sessionId={sessionId}
      onLeave={leave}
      missing={<Gone projectId={projectId} sessionId={sessionId} />}
    />
  )
}
