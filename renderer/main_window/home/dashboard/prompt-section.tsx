import { useTranslation } from 'react-i18next'
import { CardGrid } from '#renderer/design-system/cards'
import type { IconName } from '#shared/theme'
import { LaunchCard } from './launch-card.tsx'
import { launchPanel } from './launch-panel.ts'
import { LaunchSection } from './launch-section.tsx'
import type { WorkspaceCard } from './workspace-card.ts'

interface PromptSectionProps {
  /** Its texts stand under this name. */
  name: 'create' | 'automate'
  icon: IconName
  accent: string
  cards: readonly WorkspaceCard[]
}

/** Requests that people finish in the panel. */
export const PromptSection = ({ name, icon, accent, cards }: PromptSectionProps) => {
  const { t } = useTranslation()
  return (
    <LaunchSection
      title={t(`common:workspace.${name}.title`)}
      description={t(`common:workspace.${name}.description`)}
      icon={icon}
      accent={accent}
    >
      <CardGrid $minWidth="200px">
        {cards.map((card) => (
          <LaunchCard key={card.id} card={card} accent={accent} onLaunch={launchPanel} />
        ))}
      </CardGrid>
    </LaunchSection>
  )
}
