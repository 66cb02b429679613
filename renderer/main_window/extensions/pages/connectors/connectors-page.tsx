import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { Button } from '#renderer/design-system/buttons'
import { entryPath, newEntryPath, useReviewStatusNotifications } from '#renderer/extensions/entries'
import { useMcpRegistrySync, useMcpRemoteStore } from '#renderer/extensions/registry'
import { useMcpStore } from '#renderer/extensions/stores'
import { EntriesPage } from '../entries-page.tsx'
import { ownKinds } from '../own/kinds.ts'
import { RegistryOffers } from '../registry-offers.tsx'
import { McpServerCard } from './connector-card.tsx'
import { lacksKey } from './editor/draft.ts'

/** The services that the assistant may use. */
export const ConnectorsPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { servers, isLoaded } = useMcpStore()
  const registry = useMcpRemoteStore()
  useMcpRegistrySync()
  useReviewStatusNotifications(registry.mine, 'mcp')
  const adding = (
    <Button startIcon="plus" iconSize={1.125} onClick={() => void navigate(newEntryPath('mcp'))}>
      {t('common:mcp.addServer')}
    </Button>
  )
  return (
    <EntriesPage
      entries={servers}
      isLoaded={isLoaded}
      textsOf={ownKinds.mcp.textsOf}
      searchPlaceholder={t('common:mcp.searchPlaceholder')}
      intro={t('common:mcp.section.description')}
      empty={{ icon: 'mcp', title: t('common:mcp.emptyTitle') }}
      adding={adding}
      card={(server) => <McpServerCard key={server.id} server={server} />}
      offers={(search, isNothingElseFound) => (
        <RegistryOffers
          kind="mcp"
          installed={servers}
          registry={registry}
          found={registry.publicServers}
          search={search}
          isNothingElseFound={isNothingElseFound}
          pathOf={(id) =>
            entryPath('mcp', lacksKey(servers.find((one) => one.id === id)) ? 'edit' : 'open', id)
          }
        />
      )}
    />
  )
}
