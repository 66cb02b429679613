import type {
  mainWindowControls,
  mainWindowValueControls,
  panelControls,
  panelValueControls,
  quietPanelControls,
} from '#shared/commands'
import type { Macro } from '#shared/devices'

/** The outcome of a built-in control. */
export interface ControlResult {
  readonly state: 'success' | 'error'
  readonly commandId: string
  /** The thing that the result is about: a program's name, say. */
  readonly additionalText?: string
}

/** A command for another device of the account. */
export interface RemoteCommand {
  readonly deviceId: string
  readonly command: string
  readonly macro?: Macro
  /** Somebody dictated the command's text, which is kept for them when it doesn't arrive. */
  readonly isDictated?: true
}

interface ControlRequests {
  /** Whether a program of this name is installed, as far as no guessing is needed. */
  'apps-is-installed': (name: string) => boolean
  /** Opens a program, or brings it to the front. The command feed doesn't hear of it. */
  'apps-open': (name: string) => boolean
}

interface ControlMessagesToMain {
  /** The names follow as `apps-installed`. */
  'apps-send-installed': () => void
  /** Nothing could be made of the name that somebody gave for a profile. */
  'controls-profile-unknown': (name: string) => void
}

type ValueControl = (typeof panelValueControls)[number]
type PlainControl = (typeof quietPanelControls | typeof panelControls)[number]

/** Controls that a window carries out arrive there under their own ids, some with what was said after them. */
interface ControlMessagesToPanel
  extends Record<ValueControl, (value: string) => void>,
    Record<PlainControl, () => void> {
  'control-result': (result: ControlResult) => void
}

interface ControlMessagesToMainWindow
  extends Record<(typeof mainWindowValueControls)[number], (value: string) => void>,
    Record<(typeof mainWindowControls)[number], () => void> {}

interface ControlMessagesToWindows {
  'apps-installed': (names: readonly string[]) => void
}

interface ControlMessagesToCommandFeed {
  /** A control was fired. */
  'control-event': (event: { command: string; output: string }) => void
  'control-result': (result: ControlResult) => void
}

export interface ControlChannels {
  requests: ControlRequests
  toMain: ControlMessagesToMain
  toWindows: ControlMessagesToWindows
  toMainWindow: ControlMessagesToMainWindow
  toPanel: ControlMessagesToPanel
  toCommandFeed: ControlMessagesToCommandFeed
}
