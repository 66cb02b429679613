import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { OptionStrip } from '#renderer/design-system/fields'
import { PageWrapper } from '#renderer/design-system/headings'
import { ActionListCard, Pager } from '#renderer/design-system/lists'
import { ToolbarPage } from '#renderer/design-system/page'
import { SearchInput } from '#renderer/design-system/search'
import { LightXSmall } from '#renderer/design-system/type'
import {
  SCHEDULED_TASKS_PAGE_SIZE,
  useScheduledTasksStore,
  useScheduledTasksSync,
} from '../scheduled-tasks-store.ts'
import { NEW_TASK_PATH, outputPath, taskPath } from './paths.ts'
import { ScheduledTaskCard } from './scheduled-task-card.tsx'
import { useTaskActions } from './use-task-actions.ts'

const TEXTS = 'common:scheduledTasks'
const filters = ['all', 'enabled', 'paused', 'missed'] as const

const Tools = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
`

const Search = styled.div`
  flex: 1 1 14rem;
`

/** Everything that the person has scheduled, page by page. */
export const ScheduledTasksPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { items, total, offset, query, filter, isLoaded, isEmpty, loadPage } = useScheduledTasksStore()
  const actions = useTaskActions()
  useScheduledTasksSync()
  const end = offset + items.length
  const apply = (choice: Parameters<typeof loadPage>[0]) => void loadPage({ offset: 0, ...choice })
  return (
    <ToolbarPage loading={!isLoaded}>
      <PageWrapper title={t(`${TEXTS}.title`)} description={t(`${TEXTS}.description`)}>
        <Button startIcon="plus" iconSize={1.125} onClick={() => void navigate(NEW_TASK_PATH)}>
          {t(`${TEXTS}.new`)}
        </Button>
      </PageWrapper>
      {isEmpty ? (
        <EmptyState
          as="h2"
          icon="calendar"
          iconSize={56}
          title={t(`${TEXTS}.empty.title`)}
          description={t(`${TEXTS}.empty.description`)}
        />
      ) : (
        <>
          <Tools>
            <Search>
              <SearchInput
                label={t(`${TEXTS}.search.placeholder`)}
                value={query}
                onChange={({ target }) => apply({ query: target.value })}
                onClear={() => apply({ query: '' })}
              />
            </Search>
            <OptionStrip
              label={t(`${TEXTS}.filter.label`)}
              options={filters.map((value) => ({ value, label: t(`${TEXTS}.filter.${value}`) }))}
              value={filter}
              onChange={(chosen) => apply({ filter: chosen })}
            />
          </Tools>
          {items.length === 0 ? (
            <EmptyState as="p" icon="search" iconSize={48} title={t('common:noResultsSearch')} />
          ) : (
            <>
              <ActionListCard role="list" aria-label={t(`${TEXTS}.title`)}>
                {items.map((task) => (
                  <ScheduledTaskCard
                    key={task.id}
                    task={task}
                    onEdit={() => void navigate(taskPath(task.id))}
                    onRunNow={() => actions.runNow(task)}
                    onIgnoreMissed={() => actions.ignoreMissed(task)}
                    onToggleEnabled={(isEnabled) => actions.setEnabled(task, isEnabled)}
                    onViewOutput={(sessionId) => void navigate(outputPath(sessionId))}
                  />
                ))}
              </ActionListCard>
              <Pager
                range={t(`${TEXTS}.pagination.range`, { start: offset + 1, end, total })}
                hasPrevious={offset > 0}
                hasNext={end < total}
                onTurn={(pages) => void loadPage({ offset: offset + pages * SCHEDULED_TASKS_PAGE_SIZE })}
              />
            </>
          )}
        </>
      )}
      <LightXSmall>{t(`${TEXTS}.hint`)}</LightXSmall>
    </ToolbarPage>
  )
}
