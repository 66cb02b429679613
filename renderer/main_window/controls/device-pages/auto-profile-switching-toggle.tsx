import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls/devices'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { Switch } from '#renderer/design-system/fields'
import type { UserDevice } from '#shared/devices'

const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;
`

interface AutoProfileSwitchingInfoDialogProps {
  showDialog: boolean
  setShowDialog(isShown: boolean): void
}

/** Tells what happens to the app controls when somebody goes to another program. */
const AutoProfileSwitchingInfoDialog = ({
  showDialog,
  setShowDialog,
}: AutoProfileSwitchingInfoDialogProps) => {
  const { t } = useTranslation()
  const close = () => setShowDialog(false)
  return (
    <ConfirmDialog
      open={showDialog}
      title={t('common:profile.autoProfileSwitching.title')}
      description={t('common:profile.autoProfileSwitching.explanation')}
      confirmButtonText={t('common:continue')}
      onConfirm={close}
      onClose={close}
    />
  )
}

/** Whether the app controls of this computer follow the program in front. */
export const AutoProfileSwitchingToggle = ({ device }: { device: UserDevice | undefined }) => {
  const { t } = useTranslation()
  const [showDialog, setShowDialog] = useState(false)
  if (!device || !useDeviceStore.getState().isDesktopApp(device.device.deviceType?.id)) return null

  const save = async (isAutoProfileSwitchingEnabled: boolean) => {
    const { updateDevice, fallbackToDeviceSwitching } = useDeviceStore.getState()
    const { showSuccess, showError } = useAlertsStore.getState()
    const result = await updateDevice(device.id, { isAutoProfileSwitchingEnabled })
    if (result.resultType !== 'Ok' || !result.data)
      return showError(result.errors.flat().join(', ') || t('common:device.error.save'))
    showSuccess(t('common:device.saved'))
    fallbackToDeviceSwitching()
  }
  return (
    <Line>
      <Switch
        id="profile-switching"
        checked={device.isAutoProfileSwitchingEnabled ?? false}
        onChange={({ target }) => void save(target.checked)}
      >
        {t('common:profile.autoProfileSwitching.title')}
      </Switch>
      <Button $color="simple" $size="small" startIcon="help" iconSize={1} onClick={() => setShowDialog(true)}>
        {t('common:profile.autoProfileSwitching.more')}
      </Button>
      <AutoProfileSwitchingInfoDialog showDialog={showDialog} setShowDialog={setShowDialog} />
    </Line>
  )
}
