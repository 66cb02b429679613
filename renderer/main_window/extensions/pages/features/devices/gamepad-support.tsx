import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { GamepadDriverRow, useGamepadDriver } from '#renderer/controls/gamepad-driver'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { SettingsGroup } from '#renderer/design-system/settings'
import type { FeatureCardProps } from '../catalogue.ts'
import { FeatureToggleCard } from '../feature-toggle-card.tsx'
import { Paragraph } from '../parts.ts'

/** Its switch installs a driver of others, so people first read what that is. Once installed, it stays. */
export const GamepadSupportCard = (props: FeatureCardProps) => {
  const { t } = useTranslation()
  const { state, install } = useGamepadDriver()
  const [isAsking, setIsAsking] = useState(false)
  const stopAsking = () => setIsAsking(false)
  return (
    <>
      <FeatureToggleCard
        {...props}
        enabled={state === 'installed'}
        toggleDisabled={state !== 'missing'}
        onToggle={() => setIsAsking(true)}
      />
      <ConfirmDialog
        open={isAsking}
        title={t('common:gamepad.driver.disclosure.title')}
        description={t('common:gamepad.driver.disclosure.description')}
        confirmButtonText={t('common:gamepad.driver.disclosure.confirm')}
        confirmIcon="download"
        onConfirm={() => {
          stopAsking()
          void install()
        }}
        onCancel={stopAsking}
        onClose={stopAsking}
      />
    </>
  )
}

export const GamepadSupportDetail = () => {
  const { t } = useTranslation()
  return (
    <>
      <Paragraph>{t('common:extensions.gamepad.detail')}</Paragraph>
      <SettingsGroup>
        <GamepadDriverRow />
      </SettingsGroup>
    </>
  )
}
