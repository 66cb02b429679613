import { onIpcEvent, type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import { LocalDeviceControlIds } from '#shared/commands'

/** Says in the panel that a profile of the name that somebody gave isn't there. */
export const tellUnknownProfiles = (windows: { readonly panelWindow: PanelWindow | null }): void =>
  onIpcEvent('controls-profile-unknown', (_event, additionalText) =>
    sendToRenderer(windows.panelWindow, 'control-result', {
      state: 'error',
      commandId: LocalDeviceControlIds.NorvantaChangeProfile,
      additionalText,
    }),
  )
