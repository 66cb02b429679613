import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { Button } from '#renderer/design-system/buttons'
import { Section } from '#renderer/design-system/headings'
import { useMcpStore } from '#renderer/extensions/stores'
import { EntriesPage } from '../entries-page.tsx'
import { McpServerCard } from './connector-card.tsx'
import { NEW_CONNECTOR_PATH } from './paths.ts'

/** The services that the assistant may use. */
export const ConnectorsPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { servers, isLoaded } = useMcpStore()
  const description = t('common:mcp.section.description')
  const adding = (
    <Button startIcon="plus" iconSize={1.125} onClick={() => void navigate(NEW_CONNECTOR_PATH)}>
      {t('common:mcp.addServer')}
    </Button>
  )
  return (
    <EntriesPage
      entries={servers}
      isLoaded={isLoaded}
      textsOf={({ name, description, cachedTools }) => [
        name,
        description,
        ...cachedTools.map((tool) => tool.name),
      ]}
      searchPlaceholder={t('common:mcp.searchPlaceholder')}
      empty={{ icon: 'mcp', title: t('common:mcp.emptyTitle'), description }}
      adding={adding}
      card={(server) => <McpServerCard key={server.id} server={server} />}
    >
      {(cards) => (
        <Section title={t('common:mcp.section.title')} description={description} end={adding}>
          {cards}
        </Section>
      )}
    </EntriesPage>
  )
}
