import { type ReactNode, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Outlet, useNavigate } from 'react-router'
import { styled, useTheme } from 'styled-components'
import { EmptyState } from '#renderer/design-system/cards'
import { Section } from '#renderer/design-system/headings'
import { SearchInput } from '#renderer/design-system/search'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { buildExtensionDeepLink, publishedIconUrl } from '#renderer/extensions/entries'
import {
  GovernanceBlockedDialog,
  type GovernanceGate,
  useMcpGovernanceGate,
  useSkillGovernanceGate,
} from '#renderer/extensions/governance'
import { manageRoute, type OfferKind } from '#renderer/extensions/offers'
import {
  useAgentSkillsRemoteStore,
  useMcpRegistrySync,
  useMcpRemoteStore,
  useSkillRegistrySync,
} from '#renderer/extensions/registry'
import {
  mcpModeOptions,
  skillModeFor,
  skillModeOptions,
  useMcpStore,
  useSkillsStore,
} from '#renderer/extensions/stores'
import type { ExtensionRegistration } from '#shared/cloud'
import { classifyExtensionProvenance, type McpServer, type SkillSummary } from '#shared/extensions'
import { borderRadius } from '#shared/theme'
import { tellFailure } from '../tell-failure.ts'
import { InstalledExtensionRow } from './installed-row.tsx'

const Group = styled.section`
  & + & {
    margin-top: 1.25rem;
  }
`

const Title = styled.h3`
  margin: 0 0 0.5rem;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
  font-weight: 400;
`

const Rows = styled.ul`
  margin: 0;
  padding: 0;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  list-style: none;
`

const TitledRows = ({ title, children }: { title: string; children: ReactNode }) => {
  const id = useId()
  return (
    <Group aria-labelledby={id}>
      <Title id={id}>{title}</Title>
      <Rows>{children}</Rows>
    </Group>
  )
}

/** What the rows of skills and those of connectors don't share. */
interface RowsOfKind {
  readonly kind: OfferKind
  readonly gate: GovernanceGate
  readonly modeLabel: string
  readonly modeOptions: ReturnType<typeof skillModeOptions>
  /** Entries of the registry; of those with the same id the last one counts. */
  readonly published: readonly ExtensionRegistration[]
  readonly remove: (id: string) => Promise<void>
}

const useRows = ({ kind, gate, modeLabel, modeOptions, published, remove }: RowsOfKind) => {
  const navigate = useNavigate()
  const { mode: theme } = useTheme()
  const byId = new Map(published.map((entry) => [entry.id, entry]))
  return (item: SkillSummary | McpServer) => {
    const { id, name, description, remoteId } = item
    return (
      <InstalledExtensionRow
        key={id}
        icon={kind === 'skill' ? 'fileText' : 'mcp'}
        iconSrc={publishedIconUrl(byId.get(remoteId ?? ''), theme)}
        name={name}
        description={description}
        provenance={classifyExtensionProvenance(item)}
        modeLabel={modeLabel}
        modeOptions={modeOptions}
        mode={skillModeFor(item)}
        deepLink={
          remoteId && gate.governance.canShare
            ? buildExtensionDeepLink(kind === 'skill' ? 'skills' : 'mcp', remoteId)
            : undefined
        }
        onSetMode={(mode) => void gate.setMode(item, mode).catch(tellFailure)}
        onOpen={() => void navigate(`${kind}/${encodeURIComponent(id)}`)}
        onManage={() => void navigate(manageRoute(kind, id))}
        onDelete={() => void remove(id).catch(tellFailure)}
      />
    )
  }
}

/** Everything that the person has added to the assistant. */
export const InstalledExtensionsPage = () => {
  const { t } = useTranslation()
  useSkillRegistrySync()
  useMcpRegistrySync()
  const skills = useSkillsStore()
  const servers = useMcpStore()
  const remoteSkills = useAgentSkillsRemoteStore()
  const remoteServers = useMcpRemoteStore()
  const skillGate = useSkillGovernanceGate()
  const mcpGate = useMcpGovernanceGate()
  const skillRow = useRows({
    kind: 'skill',
    gate: skillGate,
    modeLabel: t('common:skills.mode.label'),
    modeOptions: skillModeOptions(t),
    published: [
      remoteSkills.organization,
      remoteSkills.official,
      remoteSkills.publicSkills,
      remoteSkills.mine,
    ].flat(),
    remove: skills.deleteSkill,
  })
  const serverRow = useRows({
    kind: 'mcp',
    gate: mcpGate,
    modeLabel: t('common:mcp.mode.label'),
    modeOptions: mcpModeOptions(t),
    published: [
      remoteServers.organization,
      remoteServers.official,
      remoteServers.publicServers,
      remoteServers.mine,
    ].flat(),
    remove: servers.deleteServer,
  })
  const [search, setSearch] = useState('')
  if (!skills.isLoaded || !servers.isLoaded) return <LoadingScreen />

  const query = search.trim().toLowerCase()
  const isFound = (...texts: readonly string[]) => texts.join(' ').toLowerCase().includes(query)
  const foundSkills = skills.skills.filter(({ name, description, keywords = [] }) =>
    isFound(name, description, ...keywords),
  )
  const foundServers = servers.servers.filter(({ name, description, cachedTools }) =>
    isFound(name, description, ...cachedTools.map((tool) => tool.name)),
  )
  const isNothingInstalled = skills.skills.length + servers.servers.length === 0
  return (
    <>
      <SearchInput
        placeholder={t('common:extensions.installedPage.searchPlaceholder')}
        value={search}
        onChange={({ target }) => setSearch(target.value)}
        onClear={() => setSearch('')}
      />
      <Section
        title={t('common:extensions.installedPage.title')}
        description={t('common:extensions.installedPage.description')}
      >
        {foundSkills.length + foundServers.length === 0 && (
          <EmptyState
            icon={isNothingInstalled ? 'download' : 'search'}
            iconSize={56}
            description={t(`common:extensions.${isNothingInstalled ? 'installedPage.empty' : 'noResults'}`)}
          />
        )}
        {foundSkills.length > 0 && (
          <TitledRows title={t('common:extensions.installedPage.skills')}>
            {foundSkills.map(skillRow)}
          </TitledRows>
        )}
        {foundServers.length > 0 && (
          <TitledRows title={t('common:extensions.installedPage.connectors')}>
            {foundServers.map(serverRow)}
          </TitledRows>
        )}
      </Section>
      <GovernanceBlockedDialog gate={skillGate} extensionType="skill" />
      <GovernanceBlockedDialog gate={mcpGate} extensionType="tool" />
      <Outlet />
    </>
  )
}
