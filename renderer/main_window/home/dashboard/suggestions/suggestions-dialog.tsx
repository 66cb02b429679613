import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { LaunchCardBase } from '#renderer/design-system/cards'
import { RichDialog } from '#renderer/design-system/dialogs'
import { Icon } from '#renderer/design-system/icons'
import { MixinLines } from '#renderer/design-system/type'
import type { WorkspaceCard } from '../launch/workspace-card.ts'

const Cards = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(min(16rem, 100%), 1fr));
  gap: 0.5rem;
`

const TwoLines = styled.span`
  ${MixinLines(2)}
`

interface SuggestionCardProps {
  card: WorkspaceCard
  accent: string
  onLaunch(card: WorkspaceCard): void
}

/** A suggestion with the text that it begins with. */
const SuggestionCard = ({ card, accent, onLaunch }: SuggestionCardProps) => {
  const { t } = useTranslation()
  const textKey = card.descriptionKey ?? card.promptKey
  return (
    <LaunchCardBase
      accent={accent}
      picture={<Icon name={card.icon} size={1.25} />}
      title={t(card.titleKey)}
      description={textKey && <TwoLines>{t(textKey)}</TwoLines>}
      onClick={() => onLaunch(card)}
    />
  )
}

interface SuggestionsDialogProps extends Omit<SuggestionCardProps, 'card'> {
  /** The section that they belong to. */
  sectionLabel: string
  cards: readonly WorkspaceCard[]
  onClose(): void
}

/** Everything that a section can suggest. */
export const SuggestionsDialog = ({
  sectionLabel,
  cards,
  accent,
  onLaunch,
  onClose,
}: SuggestionsDialogProps) => {
  const { t } = useTranslation()
  return (
    <RichDialog
      open
      fullWidth
      maxWidth="md"
      title={t('common:workspace.suggestions.dialogTitle')}
      subtitle={sectionLabel}
      description={t('common:workspace.suggestions.dialogDescription')}
      onClose={onClose}
    >
      <Cards>
        {cards.map((card) => (
          <SuggestionCard
            key={card.id}
            card={card}
            accent={accent}
            onLaunch={(chosen) => {
              onClose()
              onLaunch(chosen)
            }}
          />
        ))}
      </Cards>
    </RichDialog>
  )
}
