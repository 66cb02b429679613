import { useEffect } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { onRendererEvent } from '#renderer/messaging'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import { useDeviceStore } from './device-store.ts'

const followWarnings = () => {
  const { showSuccess, showWarning } = useAlertsStore.getState()
  return together(
    onRendererEvent('devices-throttle-warning', (reason) =>
      showWarning(i18n.t(`common:device.throttle.${reason}`)),
    ),
    onRendererEvent('shortcuts-failed', (failures) => {
      if (failures.length === 0) return
      const lines = failures.map(({ id, accelerator, error }) => `${id}: ${accelerator} - ${error}`)
      showWarning([i18n.t('common:device.shortcutsFailed'), ...lines].join('\n'))
    }),
    onRendererEvent('hub-device-added', ({ device }) => {
      if (!useDeviceStore.getState().isDesktopApp(device.deviceType?.id))
        showSuccess(i18n.t('common:device.newLong'))
    }),
  )
}

/** Tells in the panel what became of commands for other devices, of shortcuts, and of new devices. */
export const useControlThrottleWarnings = (): void => useEffect(followWarnings, [])
