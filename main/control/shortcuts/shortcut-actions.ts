import type { BrowserWindow } from 'electron'
import { sendToRenderer } from '#main/shell/ipc'
import type { GlobalShortcuts } from '#shared/settings'

export interface ShortcutAction {
  readonly id: keyof GlobalShortcuts
  readonly act: (panel: BrowserWindow | null) => void
  readonly description: string
}

/**
 * With a shortcut people open the panel to write in it, so one that is open without the keyboard gets that
 * first. Only the window knows: a page that the pointer went over may believe that it has the keyboard.
 */
const togglePanel = (panel: BrowserWindow | null): void => {
  const hasKeyboard = panel?.isFocused() ?? false
  // Before the page folds the panel: whoever presses the keys already writes on in their program.
  if (hasKeyboard) panel?.blur()
  sendToRenderer(panel, 'shell-toggle-panel', hasKeyboard ? 'collapse' : 'write')
}

/**
 * What each shortcut does. Its keys are taken from every other program, so only those stand here that
 * something listens to: a subsystem adds the line of its own.
 */
export const shortcutActions: readonly ShortcutAction[] = [
  {
    id: 'toggleMicrophone',
    act: (panel) => sendToRenderer(panel, 'panel-toggle', 'microphone'),
    description: 'Start, pause or resume listening',
  },
  {
    id: 'toggleDictation',
    act: (panel) => sendToRenderer(panel, 'panel-toggle', 'dictation'),
    description: 'Write down what is said',
  },
  {
    id: 'toggleVoiceControl',
    act: (panel) => sendToRenderer(panel, 'panel-toggle', 'voice-control'),
    description: 'Carry out what is said',
  },
  {
    id: 'togglePanel',
    act: togglePanel,
    description: 'Toggle panel collapsed or expanded',
  },
]
