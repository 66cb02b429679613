import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Select } from '#renderer/design-system/kit'
import { Pager } from '#renderer/design-system/lists'
import { LabelXSmall, LightXSmall } from '#renderer/design-system/type'
import { saveLocalAppSettings, useLocalSettingsStore } from '#renderer/settings'
import { AI_HISTORY_PAGE_SIZE, useAiHistoryStore } from '../ai-history-store.ts'

const retentionChoices = [50, 100, 200, 500, 1000]

/** Other programs may have chosen another number, which people see, too. */
const choicesWith = (limit: number): readonly number[] =>
  [...new Set([...retentionChoices, limit])].sort((one, other) => one - other)

const Foot = styled.footer`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem 1.5rem;
  margin-block-start: 0.5rem;
`

const Keep = styled.div`
  display: flex;
  flex: 1 1 20rem;
  align-items: center;
  gap: 0.75rem;
`

/** How many sessions are kept, and the way to those that aren't on this page. */
export const ListFooter = () => {
  const { t } = useTranslation()
  const { items, total, offset, loadPage } = useAiHistoryStore()
  const limit = useLocalSettingsStore(({ draft }) => draft.historyRetentionLimit)
  const labelId = useId()
  const turn = (pages: number) => void loadPage({ offset: offset + pages * AI_HISTORY_PAGE_SIZE })
  const end = offset + items.length
  return (
    <Foot>
      <Keep>
        <LabelXSmall id={labelId}>{t('common:aiHistory.retention.label')}</LabelXSmall>
        <Select
          size="small"
          aria-labelledby={labelId}
          value={limit}
          options={choicesWith(limit).map((value) => ({ value, label: String(value) }))}
          onChange={(historyRetentionLimit) => saveLocalAppSettings({ historyRetentionLimit })}
        />
        <LightXSmall>{t('common:aiHistory.retention.note', { count: limit })}</LightXSmall>
      </Keep>
      {items.length > 0 && (
        <Pager
          range={t('common:aiHistory.range', { start: offset + 1, end, total })}
          hasPrevious={offset > 0}
          hasNext={end < total}
          onTurn={turn}
        />
      )}
    </Foot>
  )
}
