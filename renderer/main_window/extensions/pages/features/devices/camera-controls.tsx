import { useTranslation } from 'react-i18next'
import { useCameraControlsEnabled } from '#renderer/camera'
import { EasyButton } from '#renderer/design-system/buttons'
import { TourTarget } from '#renderer/design-system/layout'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import type { FeatureCardProps } from '../catalogue.ts'
import { FeatureToggleCard } from '../feature-toggle-card.tsx'
import { Paragraph } from '../parts.ts'

export const CameraControlsCard = (props: FeatureCardProps) => {
  const { enabled, updating, setEnabled } = useCameraControlsEnabled()
  return (
    <TourTarget tourTargetId="camera-toggle" style={{ display: 'grid' }}>
      <FeatureToggleCard {...props} enabled={enabled} toggleDisabled={updating} onToggle={setEnabled} />
    </TourTarget>
  )
}

export const CameraControlsDetail = () => {
  const { t } = useTranslation()
  const { enabled } = useCameraControlsEnabled()
  return (
    <>
      <Paragraph>{t('common:extensions.camera.detail')}</Paragraph>
      {/* The settings have a part for the camera only while it is on. */}
      {enabled && (
        <SettingsGroup>
          <SettingsRow
            title={t('common:extensions.camera.settings.title')}
            description={t('common:extensions.camera.settings.description')}
          >
            <EasyButton startIcon="settings" to="/settings?scrollToSection=camera">
              {t('common:extensions.camera.advancedSettings')}
            </EasyButton>
          </SettingsRow>
        </SettingsGroup>
      )}
    </>
  )
}
