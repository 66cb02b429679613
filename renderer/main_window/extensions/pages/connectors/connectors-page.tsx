import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Outlet, useNavigate } from 'react-router'
import { Button } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { Section } from '#renderer/design-system/headings'
import { SearchInput } from '#renderer/design-system/search'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { EntryCards } from '#renderer/extensions/entries'
import { useMcpStore } from '#renderer/extensions/stores'
import type { McpServer } from '#shared/extensions'
import { McpServerCard } from './connector-card.tsx'
import { NEW_CONNECTOR_PATH } from './paths.ts'

const matches = (search: string) => {
  const text = search.trim().toLowerCase()
  return ({ name, description, cachedTools }: McpServer) =>
    [name, description, ...cachedTools.map((tool) => tool.name)].join(' ').toLowerCase().includes(text)
}

/** The services that the assistant may use. What is opened or edited stands above them. */
export const ConnectorsPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { servers, isLoaded } = useMcpStore()
  const [search, setSearch] = useState('')
  if (!isLoaded) return <LoadingScreen />
  const found = servers.filter(matches(search))
  const adding = (
    <Button startIcon="plus" iconSize={1.125} onClick={() => void navigate(NEW_CONNECTOR_PATH)}>
      {t('common:mcp.addServer')}
    </Button>
  )
  return (
    <>
      {servers.length === 0 ? (
        <EmptyState
          as="h2"
          icon="mcp"
          iconSize={56}
          title={t('common:mcp.emptyTitle')}
          description={t('common:mcp.section.description')}
        >
          {adding}
        </EmptyState>
      ) : (
        <>
          <SearchInput
            placeholder={t('common:mcp.searchPlaceholder')}
            value={search}
            onChange={({ target }) => setSearch(target.value)}
            onClear={() => setSearch('')}
          />
          <Section
            title={t('common:mcp.section.title')}
            description={t('common:mcp.section.description')}
            end={adding}
          >
            {found.length > 0 ? (
              <EntryCards>
                {found.map((server) => (
                  <McpServerCard key={server.id} server={server} />
                ))}
              </EntryCards>
            ) : (
              <EmptyState as="p" icon="search" iconSize={48} title={t('common:noResultsSearch')} />
            )}
          </Section>
        </>
      )}
      <Outlet />
    </>
  )
}
