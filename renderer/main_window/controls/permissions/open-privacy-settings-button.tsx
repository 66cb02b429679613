import { useTranslation } from 'react-i18next'
import { TinyButton } from '#renderer/design-system/tiny'
import { pageValues, sendFromRenderer } from '#renderer/messaging'
import type { PrivacyPane } from '#shared/ipc'

/** Leads to where a permission is given. Only macOS has such a place. */
export const OpenPrivacySettingsButton = ({ pane }: { pane: PrivacyPane }) => {
  const { t } = useTranslation()
  return (
    pageValues().processOS === 'MacOS' && (
      <TinyButton
        icon="settings"
        title={t('common:macPermissions.openSettings')}
        onClick={() => sendFromRenderer('computer-open-privacy-settings', pane)}
      />
    )
  )
}
