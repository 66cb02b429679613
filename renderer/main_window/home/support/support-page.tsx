import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { PageWrapper, Section } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { RowSheet } from '#renderer/design-system/rows'
import { pageValues } from '#renderer/messaging'
import { ClearModelCache, TerminateTextGeneration } from '#renderer/text-generation'
import { ConnectAndLearnSection } from '../dashboard/connect-and-learn-section.tsx'
import { HelpSearch } from './help-search.tsx'
import { MoreToursList, TourCards } from './tour-lists.tsx'

const Tours = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  margin-top: 0.75rem;
`

/** Leads to what the product's makers have on their own pages, if there are any. */
const MoreResources = () => {
  const { t } = useTranslation()
  const { resourcesUrl } = pageValues().config
  if (!resourcesUrl) return null
  return (
    <section>
      <EmptyState as="h2" title={t('common:support.moreTitle')} description={t('common:support.more')}>
        <EasyButton href={resourcesUrl} target="_blank">
          {t('common:support.learnMore')}
        </EasyButton>
      </EmptyState>
    </section>
  )
}

const row = (id: string, texts: string) => ({
  id,
  labelKey: `common:textGeneration.edit.${texts}.title`,
  descriptionKey: `common:textGeneration.edit.${texts}.description`,
})

/** What helps when the models on this computer misbehave. */
const TroubleshootingSection = () => {
  const { t } = useTranslation()
  return (
    <Section
      title={t('common:support.troubleshooting.title')}
      description={t('common:support.troubleshooting.description')}
    >
      <RowSheet>
        <TerminateTextGeneration definition={row('clear-resources', 'terminate')} />
        <ClearModelCache definition={row('clear-models', 'clearModelCache')} />
      </RowSheet>
    </Section>
  )
}

/** Where people look for help. */
export const SupportPage = () => {
  const { t } = useTranslation()
  return (
    <ToolbarPage>
      <PageWrapper title={t('common:support.title')} description={t('common:support.description')} />
      <HelpSearch />
      <Tours>
        <TourCards />
        <MoreToursList />
      </Tours>
      <MoreResources />
      <ConnectAndLearnSection />
      <TroubleshootingSection />
    </ToolbarPage>
  )
}
