import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AiHistorySessionCard } from '#renderer/ai-history/session'
import { EasyButton } from '#renderer/design-system/buttons'
import { Section } from '#renderer/design-system/headings'
import { ActionListCard } from '#renderer/design-system/lists'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import { useVisitState } from '#renderer/navigation'
import { projectChatPath, useProjectsStore } from '#renderer/projects/store'
import { selectLiveSessionId, useWorkflowStore } from '#renderer/workflow/store'
import type { AiHistoryPage } from '#shared/ai-history'
import { latestAnswer } from '#shared/lib'
import { Muted, Stack } from '../parts.ts'
import { useRequest } from '../use-request.ts'

const AT_FIRST = 5
const MORE = 20

/** The newest chats, as many as are wanted. */
const useChats = (projectId: string, limit: number): AiHistoryPage | null => {
  const [page, setPage] = useState<AiHistoryPage | null>(null)
  useEffect(() => {
    let isShown = true
    const find = latestAnswer(() => invokeFromRenderer('ai-history-page', { offset: 0, limit, projectId }))
    const load = async () => {
      const latest = await find()
      if (isShown && latest?.answer) setPage(latest.answer)
    }
    void load()
    const end = onRendererEvent('ai-history-changed', () => void load())
    return () => {
      isShown = false
      end()
    }
  }, [projectId, limit])
  return page
}

/** What was asked for in the project. */
export const ProjectChats = ({ projectId }: { projectId: string }) => {
  const { t } = useTranslation()
  const [limit, setLimit] = useVisitState('chats', AT_FIRST)
  const page = useChats(projectId, limit)
  const unreadCount = useProjectsStore((state) => state.stats[projectId]?.unreadCount ?? 0)
  const liveId = useWorkflowStore(selectLiveSessionId)
  const run = useRequest()
  const title = t('common:projects.detail.chats')
  return (
    <Section
      title={title}
      end={
        unreadCount > 0 && (
          <EasyButton
            $color="text"
            startIcon="check"
            onClick={() => void run(() => useProjectsStore.getState().markAllViewed(projectId))}
          >
            {t('common:projects.unread.markAllRead')}
          </EasyButton>
        )
      }
    >
      {page && page.total === 0 && <Muted>{t('common:projects.detail.chatsEmpty')}</Muted>}
      {page && page.total > 0 && (
        <Stack $gap={0.5}>
          <ActionListCard role="list" aria-label={title}>
            {page.items.map((session) => (
              <AiHistorySessionCard
                key={session.id}
                session={session}
                to={projectChatPath(projectId, session.id)}
                isLive={session.id === liveId}
              />
            ))}
          </ActionListCard>
          {page.total > page.items.length && (
            <EasyButton
              style={{ alignSelf: 'start' }}
              endIcon="expandArrow"
              onClick={() => setLimit(limit + MORE)}
            >
              {t('common:projects.detail.showMore')}
            </EasyButton>
          )}
        </Stack>
      )}
    </Section>
  )
}
