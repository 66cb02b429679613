import { useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '#renderer/design-system/cards'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { extensionKinds, installedExtensionKeys, isExtensionInstalled } from '#renderer/extensions/entries'
import { ExtensionInstallCard } from '#renderer/extensions/offers'
import { useAgentSkillsRemoteStore, useMcpRemoteStore } from '#renderer/extensions/registry'
import { useMcpStore, useSkillsStore } from '#renderer/extensions/stores'
import { idOfRepeated } from '#shared/accessibility'
import { PageIntro } from '../page-intro.tsx'
import { FeaturesBanner } from './features-banner.tsx'
import { MarketplaceSection } from './marketplace-section.tsx'
import { firstOf, keyOf, newestOf, type Offer, offersOf } from './offers.ts'

/** Asks both registries for what the page shows; true once all have answered, or failed to. */
const useMarketplace = (): boolean => {
  const [isAsked, setIsAsked] = useState(false)
  useEffect(() => {
    const stores = [useAgentSkillsRemoteStore.getState(), useMcpRemoteStore.getState()]
    const loads = stores.flatMap((store) => [store.loadFeatured(), store.loadOfficial(), store.loadPublic()])
    void Promise.allSettled(loads).then(() => setIsAsked(true))
  }, [])
  return isAsked
}

/** The shop window: what Norvanta and others offer. */
export const DiscoverPage = () => {
  const { t } = useTranslation()
  const isAsked = useMarketplace()
  const skills = useAgentSkillsRemoteStore()
  const servers = useMcpRemoteStore()
  const ownSkills = useSkillsStore((state) => state.skills)
  const ownServers = useMcpStore((state) => state.servers)
  const installed = useMemo(
    () => ({ skill: installedExtensionKeys(ownSkills), mcp: installedExtensionKeys(ownServers) }),
    [ownSkills, ownServers],
  )
  const featured = firstOf(offersOf(skills.featured, servers.featured))
  const isFeatured = (offer: Offer) => featured.some((one) => keyOf(one) === keyOf(offer))
  const shelves: { name: string; offers: Offer[]; seeAllTo?: string }[] = [
    { name: 'featured', offers: featured },
    {
      name: 'newest',
      offers: newestOf(
        offersOf(
          [...skills.official, ...skills.publicSkills],
          [...servers.official, ...servers.publicServers],
        ).filter((offer) => !isFeatured(offer)),
      ),
    },
    { name: 'skills', offers: firstOf(offersOf(skills.official, [])), seeAllTo: extensionKinds.skill.path },
    {
      name: 'connectors',
      offers: firstOf(offersOf([], servers.official)),
      seeAllTo: extensionKinds.mcp.path,
    },
  ].filter(({ offers }) => offers.length > 0)
  if (shelves.length === 0 && !isAsked) return <LoadingScreen />
  /** An offer may stand on a second shelf as well: whoever presses it by name needn't choose between the two. */
  const pressIdOf = (offer: Offer, shelf: number) => {
    const id = `offer-${keyOf(offer)}`
    const isRepeated = shelves
      .slice(0, shelf)
      .some(({ offers }) => offers.some((other) => keyOf(other) === keyOf(offer)))
    return isRepeated ? idOfRepeated(id) : id
  }
  return (
    <>
      <PageIntro>{t('common:extensions.discover.description')}</PageIntro>
      {shelves.length === 0 && (
        <EmptyState icon="hub" iconSize={56} description={t('common:extensions.discover.empty')} />
      )}
      {shelves.map(({ name, offers, seeAllTo }, shelf) => (
        <MarketplaceSection key={name} title={t(`common:extensions.discover.${name}`)} seeAllTo={seeAllTo}>
          {offers.map((offer) => (
            <ExtensionInstallCard
              key={keyOf(offer)}
              item={offer.entry}
              kind={offer.kind}
              pressId={pressIdOf(offer, shelf)}
              isInstalled={isExtensionInstalled(offer.entry, installed[offer.kind])}
            />
          ))}
        </MarketplaceSection>
      ))}
      <FeaturesBanner />
    </>
  )
}
