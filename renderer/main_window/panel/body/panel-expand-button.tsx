import type { Ref } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsDeviceConnected } from '../device/index.ts'
import { PanelOpenButton } from '../open-button/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { useIsActive } from './use-is-active.ts'

export const PanelExpandButton = ({ toggleButtonRef }: { toggleButtonRef: Ref<HTMLButtonElement> }) => {
  const { t } = useTranslation()
  const setIsOpen = useDesktopPanelStore((state) => state.setIsOpen)
  return (
    <PanelOpenButton
      ref={toggleButtonRef}
      active={useIsActive()}
      isConnected={useIsDeviceConnected()}
      aria-expanded={false}
      aria-label={t('common:expand')}
      onClick={() => setIsOpen(true)}
    />
  )
}
