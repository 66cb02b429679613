import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { BreadcrumbBar } from '#renderer/design-system/headings'
import { ActionListCard } from '#renderer/design-system/lists'
import { ToolbarPage } from '#renderer/design-system/page'
import { useScheduledSessionLinks } from '#renderer/projects/schedule'
import { useProjectsStore, useProjectsSync } from '#renderer/projects/store'
import { selectLiveSessionId, useWorkflowStore } from '#renderer/workflow/store'
import type { AiHistoryFilter } from '#shared/ai-history'
import { useAiHistoryStore, useAiHistorySync } from '../ai-history-store.ts'
import { AiHistorySessionCard } from '../session-card.tsx'
import { useExport } from '../use-export.ts'
import { ListFooter } from './list-footer.tsx'
import { ListTools } from './list-tools.tsx'
import { SelectionBar } from './selection-bar.tsx'

/** Everything that the assistant did and that is still kept, page by page. */
export const HistoryPage = () => {
  const { t } = useTranslation()
  const { items, total, query, filter, isLoaded, isEmpty, loadPage, setFavorite, deleteMany } =
    useAiHistoryStore()
  const [selected, setSelected] = useState<readonly string[]>([])
  const [isAsking, setIsAsking] = useState(false)
  const exportHistory = useExport()
  const liveId = useWorkflowStore(selectLiveSessionId)
  const tasks = useScheduledSessionLinks()
  const projects = useProjectsStore((state) => state.projects)
  useProjectsSync()
  useAiHistorySync()

  const apply = (choice: { query?: string; filter?: AiHistoryFilter }) => {
    setSelected([])
    void loadPage({ offset: 0, ...choice })
  }
  const toggle = (id: string) =>
    setSelected(selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id])
  const deleteSelected = () => {
    setIsAsking(false)
    setSelected([])
    void deleteMany(selected)
  }

  return (
    <ToolbarPage loading={!isLoaded}>
      <BreadcrumbBar title={t('common:aiHistory.title')} description={t('common:aiHistory.description')}>
        {total > 0 && (
          <EasyButton
            startIcon="download"
            title={t('common:aiHistory.export.description')}
            onClick={() => void exportHistory()}
          >
            {t('common:aiHistory.export.label')}
          </EasyButton>
        )}
      </BreadcrumbBar>
      {isEmpty ? (
        <EmptyState
          as="h2"
          icon="history"
          iconSize={48}
          title={t('common:aiHistory.empty.title')}
          description={t('common:aiHistory.empty.text')}
        >
          <EasyButton startIcon="idea" to="/use-cases">
            {t('common:explore')}
          </EasyButton>
        </EmptyState>
      ) : (
        <>
          <ListTools query={query} filter={filter} onChange={apply} />
          {selected.length > 0 && (
            <SelectionBar
              count={selected.length}
              onDelete={() => setIsAsking(true)}
              onClear={() => setSelected([])}
            />
          )}
          {items.length === 0 ? (
            <EmptyState as="p" icon="search" iconSize={48} title={t('common:noResultsSearch')} />
          ) : (
            <ActionListCard role="list" aria-label={t('common:aiHistory.title')}>
              {items.map((session) => (
                <AiHistorySessionCard
                  key={session.id}
                  session={session}
                  isLive={session.id === liveId}
                  task={tasks[session.id]}
                  projectName={projects.find(({ id }) => id === session.projectId)?.name}
                  isSelected={selected.includes(session.id)}
                  onSelect={() => toggle(session.id)}
                  onFavorite={() => void setFavorite(session.id, !session.favorite)}
                />
              ))}
            </ActionListCard>
          )}
          <ListFooter />
        </>
      )}
      <ConfirmDialog
        open={isAsking}
        title={t('common:aiHistory.select.confirm.title')}
        description={t('common:aiHistory.select.confirm.text', { count: selected.length })}
        isDestructive
        confirmButtonText={t('common:delete')}
        onConfirm={deleteSelected}
        onCancel={() => setIsAsking(false)}
        onClose={() => setIsAsking(false)}
      />
    </ToolbarPage>
  )
}
