import { useTranslation } from 'react-i18next'
import { FilterTabs, SimpleTab } from '#renderer/design-system/actions'
import type { InterestId } from '#shared/devices'
import { INTERESTS } from './interests.ts'

interface InterestsFilterProps {
  selectedInterestType: InterestId | null
  /** Gets null when the chosen one is pressed again. */
  handleInterestChange(interest: InterestId | null): void
}

/** Shows only what serves one interest. */
export const InterestsFilter = ({ selectedInterestType, handleInterestChange }: InterestsFilterProps) => {
  const { t } = useTranslation()
  return (
    <FilterTabs aria-label={t('usecases:interests.filter')}>
      {INTERESTS.map(({ id, labelKey }) => {
        const isChosen = id === selectedInterestType
        return (
          <SimpleTab key={id} isActive={isChosen} onClick={() => handleInterestChange(isChosen ? null : id)}>
            {t(labelKey)}
          </SimpleTab>
        )
      })}
    </FilterTabs>
  )
}
