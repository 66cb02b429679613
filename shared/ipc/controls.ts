import type {
  mainWindowControls,
  panelControls,
  panelValueControls,
  quietPanelControls,
} from '#shared/commands'
import type { Macro } from '#shared/devices'

/** The outcome of a built-in control. */
export interface ControlResult {
  readonly state: 'success' | 'error'
  readonly commandId: string
  /** What it was about: a program's name, say. */
  readonly additionalText?: string
}

/** A command for another device of the account. */
export interface RemoteCommand {
  readonly deviceId: string
  readonly command: string
  readonly macro?: Macro
}

export interface ControlRequests {
  /** Whether a program of this name is installed, as far as no guessing is needed. */
  'apps-is-installed': (name: string) => boolean
  /** Opens a program, or brings it to the front. The command feed doesn't hear of it. */
  'apps-open': (name: string) => boolean
}

export interface ControlMessagesToMain {
  /** The names follow as `apps-installed`. */
  'apps-send-installed': () => void
  /** The main window sends it on: it alone counts what each device may get. */
  'controls-remote-command': (command: RemoteCommand) => void
  /** The current profile was changed by name. */
  'controls-profile-changed': (profileName: string) => void
  /** Nothing could be made of the name that somebody gave for a profile. */
  'controls-profile-unknown': (name: string) => void
  /** The current profile followed the program in front. */
  'controls-profile-followed': (profileName: string) => void
}

type ValueControl = (typeof panelValueControls)[number] | 'norvanta-change-profile'
type PlainControl = (typeof quietPanelControls | typeof panelControls | typeof mainWindowControls)[number]

/** Controls that a window carries out arrive there under their own ids, some with what was said after them. */
export interface ControlMessagesToWindow
  extends Record<ValueControl, (value: string) => void>,
    Record<PlainControl, () => void> {
  /** To the main window and the panel. */
  'apps-installed': (names: readonly string[]) => void
  /** To the main window. */
  'controls-remote-command': (command: RemoteCommand) => void

  /** To the command feed: a control that was fired. */
  'control-event': (event: { command: string; output: string }) => void
  /** To the command feed and the panel. */
  'control-result': (result: ControlResult) => void
  'controls-profile-changed': (profileName: string) => void
  'controls-profile-followed': (profileName: string) => void
}
