import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { FilterTabs, SimpleTab } from '#renderer/design-system/actions'
import { Switch } from '#renderer/design-system/fields'
import { SearchInput } from '#renderer/design-system/search'
import type { AiHistoryFilter } from '#shared/ai-history'
import { labelOfType, queryOfType, type TypeFilter, typeFilters, typeOfQuery } from '../kinds.ts'

const SearchRow = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 1.25rem;
`

const Search = styled.div`
  flex: 1 1 16rem;
`

interface ListToolsProps {
  query: string
  filter: AiHistoryFilter
  onChange(choice: { query?: string; filter?: AiHistoryFilter }): void
}

/** Looks for words, and limits the list to a kind of work or to favourites. */
export const ListTools = ({ query, filter, onChange }: ListToolsProps) => {
  const { t } = useTranslation()
  const { favoritesOnly = false } = filter
  const chosenType = typeOfQuery(filter)
  const apply = (type: TypeFilter, isOnlyFavorites: boolean) =>
    onChange({ filter: { ...queryOfType(type), ...(isOnlyFavorites && { favoritesOnly: true }) } })
  return (
    <>
      <SearchRow>
        <Search>
          <SearchInput
            label={t('common:aiHistory.search.placeholder')}
            value={query}
            onChange={({ target }) => onChange({ query: target.value })}
            onClear={() => onChange({ query: '' })}
          />
        </Search>
        <Switch checked={favoritesOnly} onChange={({ target }) => apply(chosenType, target.checked)}>
          {t('common:aiHistory.favorites.title')}
        </Switch>
      </SearchRow>
      <FilterTabs aria-label={t('common:aiHistory.filter.label')}>
        {typeFilters.map((type) => (
          <SimpleTab key={type} isActive={type === chosenType} onClick={() => apply(type, favoritesOnly)}>
            {labelOfType(type, t)}
          </SimpleTab>
        ))}
      </FilterTabs>
    </>
  )
}
