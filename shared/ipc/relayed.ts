import type { ThrottleWarning } from '#shared/devices'
import type { RemoteCommand } from './controls.ts'
import type { FeatureUse } from './usage.ts'

/** What a shortcut switches in the panel. */
export type PanelToggle = 'microphone' | 'dictation' | 'voice-control'

/** Messages of other windows to the main window. The main process only passes them on, as it does the rows below. */
export interface RelayedToMainWindow {
  /** The main window sends it on: it alone counts what each device may get. */
  'controls-remote-command': (command: RemoteCommand) => void
  'usage-feature-used': (use: FeatureUse) => void
}

export interface RelayedToPanel {
  'panel-toggle': (toggle: PanelToggle) => void
  /** A command for another device was shortened or refused; the panel tells the person. */
  'devices-throttle-warning': (warning: ThrottleWarning) => void
}

export interface RelayedToCommandFeed {
  /** The current profile was changed by name. */
  'controls-profile-changed': (profileName: string) => void
  /** The current profile followed the program in front. */
  'controls-profile-followed': (profileName: string) => void
}

type Receivers = Readonly<
  Record<keyof RelayedToMainWindow, 'mainWindow'> &
    Record<keyof RelayedToPanel, 'panelWindow'> &
    Record<keyof RelayedToCommandFeed, 'commandWindow'>
>

/** Names the receiver of each row, for the loop that passes them on. */
export const relayedChannels: Receivers = {
  'controls-remote-command': 'mainWindow',
  'usage-feature-used': 'mainWindow',
  'panel-toggle': 'panelWindow',
  'devices-throttle-warning': 'panelWindow',
  'controls-profile-changed': 'commandWindow',
  'controls-profile-followed': 'commandWindow',
}
