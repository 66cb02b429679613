import { useTranslation } from 'react-i18next'
import { Outlet, useNavigate } from 'react-router'
import { EmptyState } from '#renderer/design-system/cards'
import { Section } from '#renderer/design-system/headings'
import { SearchInput } from '#renderer/design-system/search'
import { EntryCards } from '#renderer/extensions/entries'
import { useVisitState } from '#renderer/navigation'
import { EXTENSION_CATEGORIES, offeredExtensions } from './catalogue.ts'
import { featurePath } from './paths.ts'

/** What Norvanta itself brings along for people who want more of it. */
export const FeaturesPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [search, setSearch] = useVisitState('search', '')
  const query = search.trim().toLowerCase()
  const found = offeredExtensions().filter(({ titleKey, descriptionKey, keywords }) =>
    [t(titleKey), t(descriptionKey), ...keywords].join(' ').toLowerCase().includes(query),
  )
  const groups = EXTENSION_CATEGORIES.map((category) => ({
    ...category,
    entries: found.filter(({ categoryId }) => categoryId === category.id),
  })).filter(({ entries }) => entries.length > 0)
  return (
    <>
      <SearchInput
        label={t('common:extensions.features.searchPlaceholder')}
        value={search}
        onChange={({ target }) => setSearch(target.value)}
        onClear={() => setSearch('')}
      />
      {groups.map(({ id, labelKey, entries }) => (
        <Section key={id} title={t(labelKey)}>
          <EntryCards>
            {entries.map((extension) => (
              <extension.CardComponent
                key={extension.id}
                extension={extension}
                onSelect={() => void navigate(featurePath(extension.id))}
              />
            ))}
          </EntryCards>
        </Section>
      ))}
      {groups.length === 0 && (
        <EmptyState as="p" icon="search" iconSize={48} title={t('common:extensions.noResults')} />
      )}
      <Outlet />
    </>
  )
}
