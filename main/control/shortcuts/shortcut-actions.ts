import type { BrowserWindow } from 'electron'
import { sendToRenderer } from '#main/shell/ipc'
import type { GlobalShortcuts } from '#shared/settings'

export interface ShortcutAction {
  readonly id: keyof GlobalShortcuts
  readonly act: (panel: BrowserWindow | null) => void
  readonly description: string
}

/**
 * What each shortcut does. Its keys are taken from every other program, so only those stand here that
 * something listens to: a subsystem adds the line of its own.
 */
export const shortcutActions: readonly ShortcutAction[] = [
  {
    id: 'togglePanel',
    act: (panel) => sendToRenderer(panel, 'shell-toggle-panel', 'shortcut'),
    description: 'Toggle panel collapsed or expanded',
  },
]
