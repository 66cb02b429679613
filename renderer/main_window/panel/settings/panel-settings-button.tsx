import { useTranslation } from 'react-i18next'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { Tooltip } from '#renderer/design-system/kit'
import { TourTarget } from '#renderer/design-system/layout'
import { VisuallyHidden } from '#renderer/design-system/type'
import { PANEL_SETTINGS_SECTION_ID } from '#renderer/navigation'
import { useDesktopPanelStore } from '../store/index.ts'

export const PanelSettingsButton = () => {
  const { t } = useTranslation()
  const isOpen = useDesktopPanelStore((state) => state.isSettingsOpen)
  const toggle = useDesktopPanelStore((state) => state.toggleSettings)
  const label = t('common:settings.title')
  return (
    <TourTarget tourTargetId="panel-settings">
      <Tooltip text={label} placement="top">
        <FooterButton
          $borderless
          $isActive={isOpen}
          aria-pressed={isOpen}
          aria-expanded={isOpen}
          aria-controls={isOpen ? PANEL_SETTINGS_SECTION_ID : undefined}
          onClick={toggle}
        >
          <Icon name="settings" size={1.125} />
          <VisuallyHidden>{label}</VisuallyHidden>
        </FooterButton>
      </Tooltip>
    </TourTarget>
  )
}
