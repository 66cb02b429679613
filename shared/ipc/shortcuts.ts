/** A shortcut that doesn't work, and why. */
export interface ShortcutFailure {
  readonly id: string
  readonly accelerator: string
  readonly error: string
}

export interface ShortcutCheck {
  readonly valid: boolean
  /** Only when it isn't valid. */
  readonly error?: string
}

interface ShortcutRequests {
  /** Whether a combination such as "Alt+X" can be a global shortcut. */
  'shortcut-check': (accelerator: string) => ShortcutCheck
}

interface ShortcutMessagesToPanel {
  /** One warning for all of them. */
  'shortcuts-failed': (failures: readonly ShortcutFailure[]) => void
}

export interface ShortcutChannels {
  requests: ShortcutRequests
  toPanel: ShortcutMessagesToPanel
}
