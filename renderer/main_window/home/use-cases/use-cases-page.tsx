import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { SearchInput } from '#renderer/design-system/search'
import { InterestsFilter } from '#renderer/interests'
import { pageValues } from '#renderer/messaging'
import { useVisitState } from '#renderer/navigation'
import type { InterestId } from '#shared/devices'
import { UseCaseCard } from './use-case-card.tsx'
import { USE_CASES } from './use-cases.ts'

const Grid = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(min(300px, 100%), 1fr));
  gap: 1rem;
  margin-top: 1rem;
`

/** What people can do with Norvanta, to be searched and tried. */
export const UseCasesPage = () => {
  const { t } = useTranslation()
  const [search, setSearch] = useVisitState('search', '')
  const [interest, setInterest] = useVisitState<InterestId | null>('interest', null)
  const { moreUseCasesUrl } = pageValues().config
  const query = search.trim().toLowerCase()
  const found = USE_CASES.filter(
    ({ title, description, apps, interests }) =>
      [t(title), t(description), ...apps].some((text) => text.toLowerCase().includes(query)) &&
      (!interest || interests.includes(interest)),
  )
  return (
    <ToolbarPage>
      <PageWrapper title={t('usecases:listing.titleLong')} description={t('usecases:listing.description')} />
      <SearchInput
        label={t('common:search')}
        value={search}
        onChange={({ target }) => setSearch(target.value)}
        onClear={() => setSearch('')}
      />
      <InterestsFilter selectedInterestType={interest} handleInterestChange={setInterest} />
      {found.length > 0 ? (
        <Grid>
          {found.map((usecase) => (
            <UseCaseCard key={usecase.title} usecase={usecase} />
          ))}
        </Grid>
      ) : (
        <EmptyState as="p" icon="search" iconSize={48} title={t('usecases:listing.noResults')}>
          {moreUseCasesUrl && (
            <EasyButton href={moreUseCasesUrl} target="_blank" endIcon="externalLink">
              {t('usecases:listing.emptyAction')}
            </EasyButton>
          )}
        </EmptyState>
      )}
    </ToolbarPage>
  )
}
