import type { LocalAppSettings } from '#shared/settings'

export type Theme = 'light' | 'dark'

/** Why the sign-in page could not be shown, told once to the landing page. */
export interface SignInLoadFailure {
  readonly host: string
  readonly reason: 'certificate' | 'network'
}

/** An error in a window, for the crash reporter of the main process. */
export interface WindowProblem {
  readonly message: string
  readonly stack?: string
  readonly componentStack?: string
  /** Facts that help to understand the problem: never a text of the user, an address with its query or a token. */
  readonly details?: Readonly<Record<string, string | number | boolean>>
}

interface ShellRequests {
  'shell-get-theme': () => Theme
  /** How much larger than usual the window that asks shows its page. */
  'shell-get-zoom-factor': () => number
  /** Whether keys that are pressed now reach the window that asks. */
  'shell-is-focused': () => boolean
  /** Whether any of our windows has the focus. */
  'shell-is-any-focused': () => boolean
  /** Closes what has opened beside its button in the window of ours that has the focus. False when nothing has. */
  'shell-close-list': () => boolean
  'shell-take-sign-in-failure': () => SignInLoadFailure | null
  /** The settings as the main process holds them; a window seeds its own copy from these. */
  'settings-get': () => LocalAppSettings
}

/** Something new in the panel. */
export interface Notice {
  readonly title: string
  readonly text: string
}

interface ShellMessagesToMain {
  /** Tells people who aren't in the panel what is new there, in the place of what was told before; null when nothing is. */
  'shell-notify': (notice: Notice | null) => void
  /** Tells something that only the panel shows to people who have the screen read to them, and aren't there. */
  'shell-read-out': (text: string) => void
  /** A press came so long after another one, and doesn't count. If the first one gave the keyboard away, it goes there again. */
  'shell-press-ignored': (afterMs: number) => void
  /** A double-click on the strip that serves as title bar. */
  'shell-title-bar-double-click': () => void
  'shell-report-problem': (problem: WindowProblem) => void
  /** The whole record, after somebody changed it in a window. */
  'settings-updated': (settings: LocalAppSettings) => void
}

interface ShellMessagesToWindows {
  'shell-window-title': (title: string) => void
  /** The settings as they are stored now: a window keeps them and doesn't send them back. */
  'settings-changed': (settings: LocalAppSettings) => void
}

interface ShellMessagesToMainWindow {
  /** A change holds only until the application ends. */
  'settings-not-stored': () => void
  /** Asks the page's router to go to a route. */
  'shell-navigate': (route: string) => void
}

interface ShellMessagesToPanel {
  /**
   * Asks the panel to open when it is collapsed, and otherwise for what is named: to collapse, or to take the
   * keyboard into its field.
   */
  'shell-toggle-panel': (ifOpen: 'collapse' | 'write', earlyText?: string) => void
}

export interface ShellChannels {
  requests: ShellRequests
  toMain: ShellMessagesToMain
  toWindows: ShellMessagesToWindows
  toMainWindow: ShellMessagesToMainWindow
  toPanel: ShellMessagesToPanel
  toBrowser: Pick<ShellMessagesToWindows, 'settings-changed'>
}
