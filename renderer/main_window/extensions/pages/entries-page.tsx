import { differenceBy } from 'es-toolkit'
import { type ReactNode, useState } from 'react'
import { Outlet } from 'react-router'
import { EmptyState } from '#renderer/design-system/cards'
import { PagedList } from '#renderer/design-system/lists'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { EntryCards } from '#renderer/extensions/entries'
import { useVisitState } from '#renderer/navigation'
import { extensionTitle, type McpServer, type SkillSummary } from '#shared/extensions'
import type { IconName } from '#shared/theme'
import { isFound } from './own/is-found.ts'
import { PageIntro } from './page-intro.tsx'
import { PageSearch } from './page-search.tsx'

interface EntriesPageProps<Entry> {
  entries: readonly Entry[]
  isLoaded: boolean
  /** Texts of an entry by which it is found. */
  textsOf(entry: Entry): readonly string[]
  searchPlaceholder: string
  /** What they are good for. */
  intro: string
  /** Stands in the place of the list as long as there are no entries. */
  empty: { icon: IconName; title: string }
  /** Buttons that add an entry. */
  adding: ReactNode
  card(entry: Entry): ReactNode
  /** What the search finds besides. They say so when nothing is found at all. */
  offers(search: string, isNothingElseFound: boolean): ReactNode
}

/** People's skills or connectors, with a field that finds some. What is opened or edited stands above them. */
export const EntriesPage = <Entry extends SkillSummary | McpServer>({
  entries,
  isLoaded,
  textsOf,
  searchPlaceholder,
  intro,
  empty,
  adding,
  card,
  offers,
}: EntriesPageProps<Entry>) => {
  const [search, setSearch] = useVisitState('search', '')
  /** Once they are loaded. */
  const [known, setKnown] = useState<readonly Entry[]>()
  if (!isLoaded) return <LoadingScreen />
  const found = entries.filter((entry) => isFound(search, textsOf(entry)))
  if (entries !== known) {
    setKnown(entries)
    const added = known ? differenceBy(entries, known, ({ id }) => id) : []
    // Whoever has just made an entry would look for it in vain.
    if (added.some((entry) => !found.includes(entry))) setSearch('')
  }
  const isSearch = search.trim() !== ''
  return (
    <>
      <PageIntro actions={adding}>{intro}</PageIntro>
      <PageSearch label={searchPlaceholder} search={search} onSearch={setSearch} />
      {entries.length === 0 && !isSearch && <EmptyState as="h2" iconSize={56} {...empty} />}
      {found.length > 0 && (
        <PagedList search={search} entries={found} nameOf={extensionTitle}>
          {(shown) => <EntryCards>{shown.map(card)}</EntryCards>}
        </PagedList>
      )}
      {offers(search, isSearch && found.length === 0)}
      <Outlet />
    </>
  )
}
