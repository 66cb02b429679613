import { handleIpcInvoke, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { RunningTour } from '#shared/ipc'
import type { WindowManagementService } from '../window-management-service.ts'

interface TourServices {
  readonly windows: Pick<WindowManagementService, 'mainWindow' | 'panelWindow'>
  /** Most steps of a tour are shown there. */
  openPanel(): void
}

/** Has the main window and the panel show one tour together, and remembers where it is for one that loads late. */
export const relayTours = ({ windows, openPanel }: TourServices): void => {
  let running: RunningTour | null = null
  handleIpcInvoke('tour-running', () => running)

  const others = (sender: object) =>
    [windows.mainWindow, windows.panelWindow].filter((window) => window?.webContents !== sender)

  for (const channel of ['tourStarted', 'tourStepChanged'] as const)
    onIpcEvent(channel, ({ sender }, step) => {
      // One window may go on at the moment at which somebody ends the tour in the other one.
      if (channel === 'tourStepChanged' && running?.tourKey !== step.tourKey) return
      running = { tourKey: step.tourKey, stepIndex: step.stepIndex }
      for (const window of others(sender)) sendToRenderer(window, channel, step)
      if (!windows.panelWindow) openPanel()
    })
  onIpcEvent('tourEnded', ({ sender }, end) => {
    running = null
    for (const window of others(sender)) sendToRenderer(window, 'tourEnded', end)
  })
}
