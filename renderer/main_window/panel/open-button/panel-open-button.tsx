import { type ComponentProps, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { useVerticalDragPercent } from '#renderer/design-system/hooks'
import { AnimatedBorderContainer } from '#renderer/design-system/motion'
import { VisuallyHidden } from '#renderer/design-system/type'
import {
  selectHoldDictationFinishingPhase,
  selectHoldDictationListening,
  useVoiceCommandsStore,
} from '#renderer/speech'
import { waitingText } from '#renderer/workflow/status-text'
import { useWorkflowStore } from '#renderer/workflow/store'
import { useIsRunWaiting } from '#renderer/workflow/thread'
import { boxShadow } from '#shared/theme'
import { useIsRemoteDevice } from '../device/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { useFinishingText } from '../voice/index.ts'
import { shapeOf } from './button-shape.ts'
import { OpenButtonBadge } from './open-button-badge.tsx'
import { OpenButtonContent } from './open-button-content.tsx'

/** Further down it would leave the screen. */
const LAST_PERCENT = 90
const CLICK_TOLERANCE_PX = 30
const clamp = (percent: number) => Math.max(0, Math.min(percent, LAST_PERCENT))

const Edge = styled(AnimatedBorderContainer)`
  width: fit-content;
  border: 1px solid ${({ theme }) => theme.color.border};
  box-shadow: ${boxShadow.panel};
`

/** Every state has the same size, so that the button never jumps. */
const Tab = styled.button`
  display: grid;
  place-items: center;
  width: ${({ theme }) => theme.panelButtonScaleSize * 4}px;
  height: ${({ theme }) => theme.panelButtonScaleSize * 4}px;
  padding: 0;
  border: 0;
  border-radius: inherit;
  background: ${({ theme }) => theme.color.card};
  cursor: pointer;
  touch-action: none;
  overflow: clip;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: -3px;
  }
`

interface PanelOpenButtonProps extends ComponentProps<'button'> {
  /** Something is at work. */
  active: boolean
  isConnected: boolean
}

/** All that is seen of the collapsed panel. It can be dragged along the edge of the screen. */
export const PanelOpenButton = ({ active, isConnected, onClick, ...rest }: PanelOpenButtonProps) => {
  const { t } = useTranslation()
  const { button, color, panelOrientation, panelPosition } = useTheme()
  const isRemote = useIsRemoteDevice()
  const offset = useDesktopPanelStore((state) => state.openButtonOffsetPercent)
  const isDictating = useVoiceCommandsStore(
    (state) => selectHoldDictationListening(state) || selectHoldDictationFinishingPhase(state) !== null,
  )
  const isRunWaiting = useIsRunWaiting()
  const waitsFor = useWorkflowStore((state) => state.status.waitsFor)
  const { status } = useFinishingText()
  const setOffset = useDesktopPanelStore((state) => state.setOpenButtonOffsetPercent)
  const pressedAt = useRef<number | null>(null)
  const { shouldSuppressClick, ...drag } = useVerticalDragPercent(setOffset, clamp, CLICK_TOLERANCE_PX, {
    isHorizontal: panelOrientation === 'horizontal',
  })
  return (
    <Edge
      isAnimating={active || isDictating}
      fallbackBorderColor={isRemote ? color.remoteDevice : button.secondary.background}
      style={{ borderRadius: shapeOf(panelPosition, offset, active) }}
    >
      <Tab
        type="button"
        {...rest}
        {...drag}
        onPointerDown={({ currentTarget, pointerId }) => {
          pressedAt.current = offset
          // A quick pointer leaves the button behind, and what is below the panel must not get it.
          currentTarget.setPointerCapture(pointerId)
        }}
        onClick={(event) => {
          if (shouldSuppressClick()) return
          // A hand that trembles while it presses has dragged nothing.
          if (pressedAt.current !== null) setOffset(pressedAt.current)
          pressedAt.current = null
          onClick?.(event)
        }}
      >
        <OpenButtonContent isConnected={isConnected} />
      </Tab>
      <OpenButtonBadge />
      <VisuallyHidden role="status">{status}</VisuallyHidden>
      <VisuallyHidden role="alert">
        {isRunWaiting &&
          (waitsFor ? waitingText(t, waitsFor) : t('common:smartTasks.aiWorkflows.status.waitingForUser'))}
      </VisuallyHidden>
    </Edge>
  )
}
