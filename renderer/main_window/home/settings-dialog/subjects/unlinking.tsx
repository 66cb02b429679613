import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls'
import { IconButton } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { DefinitionSettingsRow } from '#renderer/design-system/settings'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { SettingsSubject, SettingWidgetProps } from '../registry.ts'

/** Takes the device that the settings are about out of the account, after a question. */
const DeleteDeviceSetting = ({ definition }: SettingWidgetProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [isAsking, setIsAsking] = useState(false)
  const id = useDeviceSettingsStore((state) => state.selectedDeviceId)
  const isThere = useDeviceStore((state) => state.getLocalDevice(id) !== undefined)
  const close = () => setIsAsking(false)

  const remove = async () => {
    if (!id) return
    const { showError, showSuccess } = useAlertsStore.getState()
    const { resultType, errors } = await useDeviceStore.getState().deleteDevice(id)
    if (resultType !== 'Ok') return showError(errors.flat().join(', ') || t('common:device.delete.error'))
    showSuccess(t('common:device.delete.success'))
    close()
    void navigate('/', { replace: true })
  }
  if (!isThere) return null
  return (
    <DefinitionSettingsRow definition={definition}>
      <IconButton onClick={() => setIsAsking(true)}>{t('common:device.delete.title')}</IconButton>
      <ConfirmDialog
        open={isAsking}
        title={t('common:device.delete.question')}
        description={t('common:device.delete.description')}
        isDestructive
        confirmButtonText={t('common:device.delete.confirm')}
        confirmIcon="delete"
        cancelButtonText={t('common:cancel')}
        onConfirm={remove}
        onCancel={close}
        onClose={close}
      />
    </DefinitionSettingsRow>
  )
}

/** How a device leaves the account. */
export const unlinking: SettingsSubject = {
  settings: [
    {
      id: 'deleteDevice',
      section: 'device',
      subSection: 'account',
      store: 'device',
      path: '',
      labelKey: 'common:device.delete.title',
      // This computer leaves with a sign-out; without its device the panel has nothing to control.
      isFor: ({ id }) => id !== useDeviceStore.getState().virtualDeviceId,
    },
  ],
  widgets: { deleteDevice: DeleteDeviceSetting },
  subSections: { account: { labelKey: 'common:dangerZone' } },
}
