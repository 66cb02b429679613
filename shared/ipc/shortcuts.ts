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

/** What a shortcut switches in the panel. */
export type PanelToggle = 'microphone' | 'dictation' | 'voice-control'

export interface ShortcutRequests {
  /** Whether a combination such as "Alt+X" can be a global shortcut. */
  'shortcut-check': (accelerator: string) => ShortcutCheck
}

export interface ShortcutMessagesToMain {
  /** Passed on to the panel. */
  'panel-toggle': (toggle: PanelToggle) => void
}

/** All of them to the panel. */
export interface ShortcutMessagesToWindow {
  'panel-toggle': (toggle: PanelToggle) => void
  /** One warning for all of them. */
  'shortcuts-failed': (failures: readonly ShortcutFailure[]) => void
}
