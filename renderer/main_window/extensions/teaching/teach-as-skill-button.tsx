import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { keyframes, styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import { EasyButton } from '#renderer/design-system/buttons'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { teachDraftPath } from '#shared/extensions'
import { useSkillGenerationStore } from './skill-generation-store.ts'

const turn = keyframes`to { transform: rotate(1turn); }`

const Busy = styled.span`
  display: contents;

  [aria-busy='true'] svg {
    @media (prefers-reduced-motion: no-preference) {
      animation: ${turn} 1.2s linear infinite;
    }
  }
`

interface TeachAsSkillButtonProps {
  /** A finished run in the AI history. */
  sessionId: string
  /** Shows the path where the draft is reviewed. */
  onNavigate(path: string): void
  /** Says what it does in words, where there is room for them. */
  hasText?: boolean
}

/** Makes a skill of a finished run, and leads to it. */
export const TeachAsSkillButton = ({ sessionId, onNavigate, hasText = false }: TeachAsSkillButtonProps) => {
  const { t } = useTranslation()
  const [isTeaching, setIsTeaching] = useState(false)
  const teach = async () => {
    if (isTeaching) return
    setIsTeaching(true)
    const draftId = await useSkillGenerationStore
      .getState()
      .start(sessionId)
      .catch(() => null)
    setIsTeaching(false)
    if (draftId) onNavigate(teachDraftPath(draftId))
    else useAlertsStore.getState().showError(t('common:skills.teach.error'))
  }
  const label = t(isTeaching ? 'common:skills.teach.generating' : 'common:skills.teach.action')
  const icon = isTeaching ? 'sync' : 'idea'
  // It isn't disabled meanwhile: whoever pressed it with a key keeps their place.
  const state = { 'aria-busy': isTeaching, 'aria-disabled': isTeaching, onClick: () => void teach() }
  return (
    <Busy role="status">
      {hasText ? (
        <EasyButton startIcon={icon} {...state}>
          {label}
        </EasyButton>
      ) : (
        <TinyIconButton icon={icon} label={label} tooltip={label} variant="diminished" {...state} />
      )}
    </Busy>
  )
}
