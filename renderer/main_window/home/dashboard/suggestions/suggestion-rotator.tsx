import { type FocusEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { useReducedMotion } from '#renderer/design-system/hooks'
import { Tooltip } from '#renderer/design-system/kit'
import { LightSmall } from '#renderer/design-system/type'
import { invokeFromRenderer, useAnswer } from '#renderer/messaging'
import { LaunchCard } from '../launch/launch-card.tsx'
import type { WorkspaceCard } from '../launch/workspace-card.ts'
import { separatePart } from '../separate-part.tsx'
import { countPages, pageAt, suggestionsFrom } from './pages.ts'
import { FADE_MS, useTurns } from './use-turns.ts'

const SuggestionsDialog = separatePart(
  async () => (await import('./suggestions-dialog.tsx')).SuggestionsDialog,
)

/** High enough for titles of two lines: the page must not move when its suggestions change. */
const Suggestions = styled.div<{ $isLeaving: boolean }>`
  display: grid;
  grid-auto-rows: minmax(3.75rem, 1fr);
  gap: 0.5rem;
  opacity: ${({ $isLeaving }) => ($isLeaving ? 0 : 1)};

  @media (prefers-reduced-motion: no-preference) {
    transition: opacity ${FADE_MS}ms ease-out;
  }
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
  sectionLabel: string
  accent: string
  onLaunch(card: WorkspaceCard): void
}

/** Some suggestions at a time, and others after a while, unless somebody is about to choose one. */
export const SuggestionRotator = ({
  pool,
  catalog,
  sectionLabel,
  accent,
  onLaunch,
}: SuggestionRotatorProps) => {
  const { t } = useTranslation()
  const [isPointedAt, setIsPointedAt] = useState(false)
  const [hasFocus, setHasFocus] = useState(false)
  const [isOpen, setIsOpen] = useState(false)
  const isStill = useReducedMotion()
  const cards = suggestionsFrom(pool, catalog)
  // People say the names of what they see, or bring the pointer there with their head, which takes a while.
  const senses = useAnswer('panel-hands-free-changed', () => invokeFromRenderer('panel-hands-free-now'))
  const isHandsFree = senses?.isListening || senses?.isWatching
  const isBusy = isPointedAt || hasFocus || isOpen || isHandsFree
  const { turn, isLeaving } = useTurns(countPages(cards) > 1 && !isStill && !isBusy)
  const leave = ({ currentTarget, relatedTarget }: FocusEvent) =>
    setHasFocus(currentTarget.contains(relatedTarget as Node | null))

  if (cards.length === 0) return <Nothing>{t('common:workspace.suggestions.empty')}</Nothing>
  return (
    <>
      <Suggestions
        role="group"
        aria-label={t('common:workspace.suggestions.rotationLabel')}
        $isLeaving={isLeaving}
        // The suggestions may appear under a pointer that rests there, which enters nothing then.
        onPointerOver={() => setIsPointedAt(true)}
        onPointerLeave={() => setIsPointedAt(false)}
        onFocus={() => setHasFocus(true)}
        onBlur={leave}
      >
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
