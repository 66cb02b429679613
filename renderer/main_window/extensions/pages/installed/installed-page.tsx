import { useTranslation } from 'react-i18next'
import { Outlet } from 'react-router'
import { EmptyState } from '#renderer/design-system/cards'
import { Section } from '#renderer/design-system/headings'
import { RowList } from '#renderer/design-system/rows'
import { LoadingScreen } from '#renderer/design-system/waiting'
import {
  GovernanceBlockedDialog,
  useMcpGovernanceGate,
  useSkillGovernanceGate,
} from '#renderer/extensions/governance'
import { useMcpRegistrySync, useSkillRegistrySync } from '#renderer/extensions/registry'
import { useMcpStore, useSkillsStore } from '#renderer/extensions/stores'
import { useVisitState } from '#renderer/navigation'
import { isFound } from '../own/is-found.ts'
import { ownKinds } from '../own/kinds.ts'
import { PageIntro } from '../page-intro.tsx'
import { PageSearch } from '../page-search.tsx'
import { InstalledExtensionRow } from './installed-row.tsx'

/** Everything that the person has added to the assistant. */
export const InstalledExtensionsPage = () => {
  const { t } = useTranslation()
  useSkillRegistrySync()
  useMcpRegistrySync()
  const { skills, isLoaded: areSkillsLoaded } = useSkillsStore()
  const { servers, isLoaded: areServersLoaded } = useMcpStore()
  const skillGate = useSkillGovernanceGate()
  const mcpGate = useMcpGovernanceGate()
  const [search, setSearch] = useVisitState('search', '')
  if (!areSkillsLoaded || !areServersLoaded) return <LoadingScreen />

  const foundSkills = skills.filter((skill) => isFound(search, ownKinds.skill.textsOf(skill)))
  const foundServers = servers.filter((server) => isFound(search, ownKinds.mcp.textsOf(server)))
  const isNothingInstalled = skills.length + servers.length === 0
  return (
    <>
      <PageIntro>{t('common:extensions.installedPage.description')}</PageIntro>
      <PageSearch
        label={t('common:extensions.installedPage.searchPlaceholder')}
        search={search}
        onSearch={setSearch}
      />
      {foundSkills.length + foundServers.length === 0 && (
        <EmptyState
          icon={isNothingInstalled ? 'download' : 'search'}
          iconSize={56}
          description={t(`common:extensions.${isNothingInstalled ? 'installedPage.empty' : 'noResults'}`)}
        />
      )}
      {foundSkills.length > 0 && (
        <Section title={t('common:extensions.installedPage.skills')}>
          <RowList>
            {foundSkills.map((skill) => (
              <InstalledExtensionRow key={skill.id} kind="skill" item={skill} gate={skillGate} />
            ))}
          </RowList>
        </Section>
      )}
      {foundServers.length > 0 && (
        <Section title={t('common:extensions.installedPage.connectors')}>
          <RowList>
            {foundServers.map((server) => (
              <InstalledExtensionRow key={server.id} kind="mcp" item={server} gate={mcpGate} />
            ))}
          </RowList>
        </Section>
      )}
      <GovernanceBlockedDialog gate={skillGate} extensionType="skill" />
      <GovernanceBlockedDialog gate={mcpGate} extensionType="tool" />
      <Outlet />
    </>
  )
}
