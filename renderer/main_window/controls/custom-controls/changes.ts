import { useCurrentDeviceStore } from '#renderer/controls/devices'
import { onRendererEvent } from '#renderer/messaging'
import { GLOBAL_CONTROLS } from '#shared/devices'
import { together } from '#shared/lib'
import { useGlobalCustomControlsStore } from './custom-controls-store.ts'

/** Keeps the controls in step with other devices and with the one in use; the result ends it. */
export const followControlChanges = (): (() => void) => {
  const { applyPhrases, updateCurrentDeviceControls } = useGlobalCustomControlsStore.getState()
  return together(
    onRendererEvent('hub-global-controls-updated', (overrides) =>
      applyPhrases(
        GLOBAL_CONTROLS,
        new Map(overrides.map(({ appInterfaceControlId: id, commands }) => [id, commands])),
      ),
    ),
    onRendererEvent('hub-device-controls-updated', ({ deviceId, overrides }) =>
      applyPhrases(
        deviceId,
        new Map(overrides.map(({ deviceTypeCustomControlId: id, commands }) => [id, commands])),
      ),
    ),
    useCurrentDeviceStore.subscribe(({ id }, before) => {
      if (id !== before.id) updateCurrentDeviceControls()
    }),
  )
}
