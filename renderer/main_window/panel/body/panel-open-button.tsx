import type { ComponentProps } from 'react'
import { styled, useTheme } from 'styled-components'
import { NorvantaIcon } from '#renderer/design-system/brand'
import { useVerticalDragPercent } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { AnimatedBorderContainer } from '#renderer/design-system/motion'
import { boxShadow } from '#shared/theme'
import { useIsRemoteDevice } from '../device/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { VoiceRing } from '../voice/index.ts'
import { collapsedEdge } from './edge-styles.ts'

/** Further down it would leave the screen. */
const LAST_PERCENT = 90
const CLICK_TOLERANCE_PX = 30
const clamp = (percent: number) => Math.max(0, Math.min(percent, LAST_PERCENT))

const Edge = styled(AnimatedBorderContainer)`
  ${collapsedEdge}
  border: 1px solid ${({ theme }) => theme.color.border};
  box-shadow: ${boxShadow.panel};
`

const Tab = styled.button`
  ${collapsedEdge}
  display: flex;
  align-items: center;
  justify-content: center;
  width: ${({ theme }) => theme.panelButtonScaleSize * 3}px;
  height: ${({ theme }) => theme.panelButtonScaleSize * 3}px;
  padding: 0;
  border: 0;
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.accent};
  cursor: pointer;
  touch-action: none;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: -3px;
  }

  & > svg {
    width: 62%;
    height: 62%;
  }
`

/** People always see that they are listened to, also while the panel is folded up. */
const OpenButtonContent = ({ isConnected }: { isConnected: boolean }) => {
  const isVoiceRunning = useDesktopPanelStore((state) => state.isVoiceRunning)
  if (!isConnected) return <Icon name="close" size={2} />
  return isVoiceRunning ? <VoiceRing /> : <NorvantaIcon />
}

interface PanelOpenButtonProps extends ComponentProps<'button'> {
  /** Something is at work. */
  active: boolean
  isConnected: boolean
}

/** All that is seen of the collapsed panel. It can be dragged along the edge of the screen. */
export const PanelOpenButton = ({ active, isConnected, onClick, ...rest }: PanelOpenButtonProps) => {
  const { button, color, panelOrientation } = useTheme()
  const isRemote = useIsRemoteDevice()
  const setOffset = useDesktopPanelStore((state) => state.setOpenButtonOffsetPercent)
  const { shouldSuppressClick, ...drag } = useVerticalDragPercent(setOffset, clamp, CLICK_TOLERANCE_PX, {
    isHorizontal: panelOrientation === 'horizontal',
  })
  return (
    <Edge
      isAnimating={active}
      fallbackBorderColor={isRemote ? color.remoteDevice : button.secondary.background}
    >
      <Tab
        type="button"
        {...rest}
        {...drag}
        onClick={(event) => {
          if (!shouldSuppressClick()) onClick?.(event)
        }}
      >
        <OpenButtonContent isConnected={isConnected} />
      </Tab>
    </Edge>
  )
}
