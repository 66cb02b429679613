import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { Tooltip } from '#renderer/design-system/kit'
import { LightSmall } from '#renderer/design-system/type'
import { LaunchCard } from '../launch/launch-card.tsx'
import type { WorkspaceCard } from '../launch/workspace-card.ts'
import { separatePart } from '../separate-part.tsx'
import { pageAt, suggestionsFrom } from './pages.ts'

const SuggestionsDialog = separatePart(
  async () => (await import('./suggestions-dialog.tsx')).SuggestionsDialog,
)

/** High enough for titles of two lines: what stands below is at the same place with all suggestions. */
const Suggestions = styled.div`
  display: grid;
  grid-auto-rows: minmax(3.75rem, 1fr);
  gap: 0.5rem;
`

const More = styled.div`
  display: flex;
  justify-content: flex-end;
  margin: 0.25rem 0 -0.5rem;
`

/** 40 px high to the pointer, a line of text to the eye. */
const MoreButton = styled(Button)`
  min-height: 2.5rem;
  font-size: 0.8125rem;
`

const Nothing = styled(LightSmall)`
  font-style: italic;
`

interface SuggestionRotatorProps {
  /** What fits the person. */
  pool: readonly WorkspaceCard[]
  /** Everything that there is. */
  catalog: readonly WorkspaceCard[]
  /** Which of its pages is shown, counted from 0 and over the last one on to the first. */
  turn: number
  sectionLabel: string
  accent: string
  onLaunch(card: WorkspaceCard): void
}

/** Some of the suggestions. They stay while somebody looks at them, or is on the way to one. */
export const SuggestionRotator = ({
  pool,
  catalog,
  turn,
  sectionLabel,
  accent,
  onLaunch,
}: SuggestionRotatorProps) => {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const cards = suggestionsFrom(pool, catalog)
  if (cards.length === 0) return <Nothing>{t('common:workspace.suggestions.empty')}</Nothing>
  return (
    <>
      <Suggestions role="group" aria-label={t('common:workspace.suggestions.rotationLabel')}>
        {pageAt(cards, turn).map((card) => (
          <LaunchCard key={card.id} card={card} accent={accent} onLaunch={onLaunch} />
        ))}
      </Suggestions>
      <More>
        <Tooltip text={t('common:workspace.suggestions.viewMoreTooltip')}>
          <MoreButton
            $color="text"
            aria-haspopup="dialog"
            aria-description={sectionLabel}
            onClick={() => setIsOpen(true)}
          >
            {t('common:workspace.suggestions.viewMore')}
          </MoreButton>
        </Tooltip>
      </More>
      {isOpen && (
        <SuggestionsDialog
          sectionLabel={sectionLabel}
          cards={catalog}
          accent={accent}
          onLaunch={onLaunch}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  )
}
