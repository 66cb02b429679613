import { type KeyboardEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ComposerMenu } from '#renderer/composer'
import { Icon } from '#renderer/design-system/icons'
import { MenuHeading, MenuItem, MenuSection } from '#renderer/design-system/kit'
import { TourTarget } from '#renderer/design-system/layout'
import type { PanelMode } from '#renderer/modes'
import { borderRadius } from '#shared/theme'
import { focusField } from '../focus/index.ts'
import { useOfferedModes } from './use-offered-modes.ts'

/** How long the focus may take to come back. The menu has long gone by then. */
const FOCUS_RETURN_MS = 1000

const ModeButton = styled.button`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  min-height: 2.5rem;
  padding: 0 0.625rem;
  border: 0;
  border-radius: ${borderRadius.pill};
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 0.875rem;
  font-weight: 500;
  white-space: nowrap;

  &:disabled {
    color: inherit;
  }

  &:enabled {
    cursor: pointer;
  }

  &:enabled:is(:hover, [aria-expanded='true']) {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 1px;
  }
`

const ModeIcon = styled(Icon)`
  color: ${({ theme }) => theme.color.accent};
`

const End = styled.span`
  display: grid;
  place-items: center;
  min-width: 1.25rem;
  margin-inline-start: auto;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.75rem;
  font-variant-numeric: tabular-nums;
`

interface PanelModeSelectorProps {
  mode: PanelMode
  onChange(mode: PanelMode): void
}

/** Chooses what becomes of a written text. */
export const PanelModeSelector = ({ mode, onChange }: PanelModeSelectorProps) => {
  const { t } = useTranslation()
  const modes = useOfferedModes()
  const shown = modes.find(({ id }) => id === mode) ?? modes[0]
  const [isOpen, setIsOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  if (!shown) return null

  const choose = (id: PanelMode) => {
    // The closed menu gives the keyboard to its button, and people go on writing.
    const signal = AbortSignal.timeout(FOCUS_RETURN_MS)
    button.current?.addEventListener('focus', focusField, { once: true, signal })
    setIsOpen(false)
    onChange(id)
  }
  const chooseByDigit = (event: KeyboardEvent) => {
    if (!/^\d$/.test(event.key)) return
    event.stopPropagation()
    const chosen = modes.find(({ shortcut }) => `${shortcut}` === event.key)
    if (chosen) choose(chosen.id)
  }
  const hasChoice = modes.length > 1
  return (
    <TourTarget tourTargetId="mode-selector">
      <ModeButton
        ref={button}
        type="button"
        disabled={!hasChoice}
        aria-description={t('common:panel.modes.title')}
        {...(hasChoice && { 'aria-haspopup': 'menu', 'aria-expanded': isOpen })}
        onClick={() => setIsOpen(!isOpen)}
      >
        {shown.icon && <ModeIcon name={shown.icon} size={1.125} />}
        {t(shown.labelKey)}
        {hasChoice && <Icon name="expandArrow" size={0.75} />}
      </ModeButton>
      <ComposerMenu
        triggerRef={button}
        isOpen={isOpen}
        onOpenChange={setIsOpen}
        label={t('common:panel.modes.title')}
        selectedKey={shown.id}
        onAction={(id) => choose(id as PanelMode)}
        onKeyDownCapture={chooseByDigit}
      >
        <MenuSection>
          <MenuHeading>{t('common:panel.modes.title')}</MenuHeading>
          {modes.map(({ id, labelKey, shortcut, icon }) => (
            <MenuItem key={id} id={id} textValue={t(labelKey)}>
              {icon && <Icon name={icon} />}
              {t(labelKey)}
              <End aria-hidden>{id === shown.id ? <Icon name="check" /> : shortcut}</End>
            </MenuItem>
          ))}
        </MenuSection>
      </ComposerMenu>
    </TourTarget>
  )
}
