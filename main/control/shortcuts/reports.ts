import { createLogger } from '#main/node'
import { handleIpcInvoke, type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import type { GlobalShortcuts } from '#shared/settings'
import type { GlobalShortcutService } from './global-shortcut-service.ts'

const logger = createLogger('[EventCommunicationService]:')
/** A new panel has to find its feet before it can show a warning. */
const PANEL_START_MS = 1000

interface PanelWindows {
  readonly panelWindow: PanelWindow | null
  readonly panelReadyHandlers: (() => void)[]
}

/** Registers the person's shortcuts and answers the windows about them. */
export const initializeGlobalShortcuts = (
  shortcuts: GlobalShortcutService,
  chosen: GlobalShortcuts | undefined,
  windows: PanelWindows,
): void => {
  handleIpcInvoke('shortcut-check', (_event, accelerator) => shortcuts.isShortcutAvailable(accelerator))
  if (!chosen || Object.keys(chosen).length === 0) return
  let failures = shortcuts.registerDefaultShortcuts(chosen)
  if (failures.length === 0) return
  logger.warn('Some global shortcuts failed to register:', failures)
  windows.panelReadyHandlers.push(() => {
    const untold = failures
    failures = []
    if (untold.length > 0)
      setTimeout(() => sendToRenderer(windows.panelWindow, 'shortcuts-failed', untold), PANEL_START_MS)
  })
}

/** After the person changed them, or somebody else signed in. */
export const followGlobalShortcuts = (
  shortcuts: GlobalShortcutService,
  chosen: GlobalShortcuts,
  windows: Pick<PanelWindows, 'panelWindow'>,
): void => {
  shortcuts.unregisterAllShortcuts()
  const failures = shortcuts.registerDefaultShortcuts(chosen)
  if (failures.length === 0) return
  logger.warn('Some global shortcuts failed to register after settings update:', failures)
  sendToRenderer(windows.panelWindow, 'shortcuts-failed', failures)
}
