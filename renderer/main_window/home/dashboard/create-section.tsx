import { useTranslation } from 'react-i18next'
import { useTheme } from 'styled-components'
import { CardGrid } from '#renderer/design-system/cards'
import { LaunchCard } from './launch-card.tsx'
import { launchPanel } from './launch-panel.ts'
import { LaunchSection } from './launch-section.tsx'
import type { WorkspaceCard } from './workspace-card.ts'

const card = (id: string, icon: WorkspaceCard['icon'], mode: WorkspaceCard['mode']): WorkspaceCard => ({
  id,
  icon,
  mode,
  titleKey: `common:workspace.create.items.${id}`,
  // Somebody who translates only names the language.
  ...(mode !== 'translate' && { promptKey: `common:workspace.create.prompts.${id}` }),
})

const createCards: readonly WorkspaceCard[] = [
  card('draftEmail', 'mail', 'generate'),
  card('writeDocument', 'notes', 'generate'),
  card('summarizeNotes', 'summarize', 'summarize'),
  card('polishWriting', 'edit', 'rewrite'),
  card('translateText', 'globe', 'translate'),
  card('socialPost', 'createOrder', 'generate'),
]

/** Texts that the model on this computer writes. */
export const CreateSection = () => {
  const { t } = useTranslation()
  const { create } = useTheme().color
  return (
    <LaunchSection
      title={t('common:workspace.create.title')}
      description={t('common:workspace.create.description')}
      icon="sparkles"
      accent={create}
    >
      <CardGrid $minWidth="200px">
        {createCards.map((card) => (
          <LaunchCard key={card.id} card={card} accent={create} onLaunch={launchPanel} />
        ))}
      </CardGrid>
    </LaunchSection>
  )
}
