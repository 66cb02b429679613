import { partition, uniqBy } from 'es-toolkit'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '#renderer/design-system/cards'
import { Section } from '#renderer/design-system/headings'
import {
  classifyRegistrationProvenance,
  EntryCards,
  installedExtensionKeys,
  isExtensionInstalled,
  registrationMatchesQuery,
} from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import { ExtensionInstallCard } from '#renderer/extensions/offers'
import type { RegistryLists, RegistryLoads } from '#renderer/extensions/registry'
import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { useLinkedItem } from './use-linked-item.ts'

const PAUSE_MS = 300
/** A single letter would find half of the marketplace. */
const SHORTEST_SEARCH = 2

interface RegistryOffersProps {
  kind: ExtensionKind
  installed: readonly (SkillSummary | McpServer)[]
  registry: RegistryLists & Pick<RegistryLoads, 'loadPublic'>
  /** What the last search of the marketplace found. */
  found: readonly ExtensionRegistration[]
  search: string
  /** The search has found nothing but what may be here. */
  isNothingElseFound: boolean
  /** The page of something that is installed, which links open. */
  pathOf(id: string): string
}

/** What people could install besides what they have: of their organizations, of Norvanta, and of the marketplace. */
export const RegistryOffers = ({
  kind,
  installed,
  registry,
  found,
  search,
  isNothingElseFound,
  pathOf,
}: RegistryOffersProps) => {
  const { t } = useTranslation()
  const { canAccess } = useExtensionGovernance(kind)
  const { organization, official, loadPublic } = registry
  const query = search.trim().toLowerCase()
  const isSearch = query.length >= SHORTEST_SEARCH
  // Until the first search has its answer, the list is that of another page.
  const [hasAnswer, setHasAnswer] = useState(false)
  useEffect(() => {
    if (!isSearch) {
      setHasAnswer(false)
      return
    }
    const search = () => loadPublic({ searchPhrase: query }, true).then(() => setHasAnswer(true))
    const timer = setTimeout(() => void search(), PAUSE_MS)
    return () => clearTimeout(timer)
  }, [isSearch, query, loadPublic])

  const idOf = (id: string) => `${kind}-remote-${id}`
  const linked = useLinkedItem({ kind, installed, pathOf, idOf })
  const keys = installedExtensionKeys(installed)
  const isNew = (entry: ExtensionRegistration) => !isExtensionInstalled(entry, keys)
  const offered = uniqBy([...organization, ...official], ({ id }) => id)
  const available = uniqBy(
    [...linked, ...offered.filter((entry) => registrationMatchesQuery(entry, query))],
    ({ id }) => id,
  ).filter(isNew)
  const [allowed, forbidden] = partition(available, (entry) =>
    canAccess(classifyRegistrationProvenance(entry), entry.organizationId),
  )
  const ofMarketplace =
    isSearch && hasAnswer
      ? found.filter((entry) => isNew(entry) && !available.some(({ id }) => id === entry.id))
      : []
  const isNothingFound =
    isNothingElseFound && available.length + ofMarketplace.length === 0 && (hasAnswer || !isSearch)
  const cards = (entries: readonly ExtensionRegistration[]) => (
    <EntryCards>
      {entries.map((entry) => (
        <ExtensionInstallCard key={entry.id} id={idOf(entry.id)} kind={kind} item={entry} />
      ))}
    </EntryCards>
  )
  return (
    <>
      {isNothingFound && (
        <EmptyState as="p" icon="search" iconSize={48} title={t('common:noResultsSearch')} />
      )}
      {allowed.length > 0 && (
        <Section title={t('common:extensions.availableToInstall')}>{cards(allowed)}</Section>
      )}
      {forbidden.length > 0 && (
        <Section
          title={t('common:extensions.notAllowedToInstall')}
          description={t('common:organization.governance.extensions.permissions.askAdmin')}
        >
          {cards(forbidden)}
        </Section>
      )}
      {ofMarketplace.length > 0 && (
        <Section
          title={t('common:extensions.marketplace.title')}
          description={t(`common:extensions.marketplace.${kind === 'skill' ? 'skills' : 'connectors'}`)}
        >
          {cards(ofMarketplace)}
        </Section>
      )}
    </>
  )
}
