/**
 * Everything that windows and the main process say to each other, as types.
 *
 * One table for requests, one for messages to the main process, and one for each window that messages go to.
 * A row belongs to the subsystem whose main side answers or sends it, so every subsystem keeps its rows in a
 * file of its own and joins them here. What the main process only passes on stands in `relayed.ts`.
 */
import type {
  AccessibilityMessagesToMain,
  AccessibilityMessagesToMainWindow,
  AccessibilityMessagesToPanel,
  AccessibilityRequests,
} from './accessibility.ts'
import type {
  AccountMessagesToMain,
  AccountMessagesToMainWindow,
  AccountMessagesToWindows,
  AccountRequests,
} from './account.ts'
import type { AiHistoryMessagesToWindows, AiHistoryRequests } from './ai-history.ts'
import type {
  BrowserMessagesToBrowser,
  BrowserMessagesToMain,
  BrowserMessagesToPanel,
  BrowserRequests,
} from './browser.ts'
import type { ComputerMessagesToMain, ComputerRequests } from './computer.ts'
import type { ConnectorMessagesToWindows, ConnectorRequests } from './connectors.ts'
import type {
  ControlMessagesToCommandFeed,
  ControlMessagesToMain,
  ControlMessagesToMainWindow,
  ControlMessagesToPanel,
  ControlMessagesToWindows,
  ControlRequests,
} from './controls.ts'
import type { ModelMessagesToMain, ModelMessagesToWindows, ModelRequests } from './models.ts'
import type {
  OutputMessagesToCommandFeed,
  OutputMessagesToMain,
  OutputMessagesToMainWindow,
  OutputMessagesToPanel,
  OutputMessagesToWindows,
  OutputRequests,
} from './outputs.ts'
import type {
  PanelMessagesToMain,
  PanelMessagesToMainWindow,
  PanelMessagesToPanel,
  PanelRequests,
} from './panel.ts'
import type { RelayedToCommandFeed, RelayedToMainWindow, RelayedToPanel } from './relayed.ts'
import type { SessionMessagesToMain, SessionRequests } from './session.ts'
import type {
  ShellMessagesToMain,
  ShellMessagesToMainWindow,
  ShellMessagesToPanel,
  ShellMessagesToWindows,
  ShellRequests,
} from './shell.ts'
import type { ShortcutMessagesToPanel, ShortcutRequests } from './shortcuts.ts'
import type { SkillMessagesToWindows, SkillRequests } from './skills.ts'
import type { SoundMessagesToMain, SoundMessagesToWindows } from './sounds.ts'
import type {
  SpeechMessagesToMain,
  SpeechMessagesToMainWindow,
  SpeechMessagesToPanel,
  SpeechMessagesToWindows,
  SpeechRequests,
} from './speech.ts'
import type {
  TextTaskMessagesToMain,
  TextTaskMessagesToPanel,
  TextTaskMessagesToWindows,
  TextTaskRequests,
} from './text-tasks.ts'
import type { UsageMessagesToMain, UsageMessagesToMainWindow, UsageRequests } from './usage.ts'
import type {
  WorkflowMessagesToMain,
  WorkflowMessagesToPanel,
  WorkflowMessagesToWindows,
  WorkflowRequests,
} from './workflows.ts'

/** Requests of a window that the main process answers. */
export interface IpcRequests
  extends AccessibilityRequests,
    AccountRequests,
    AiHistoryRequests,
    BrowserRequests,
    ComputerRequests,
    ConnectorRequests,
    ControlRequests,
    ModelRequests,
    OutputRequests,
    PanelRequests,
    SessionRequests,
    ShellRequests,
    ShortcutRequests,
    SkillRequests,
    SpeechRequests,
    TextTaskRequests,
    UsageRequests,
    WorkflowRequests {}

/** One-way messages of a window to the main process. */
export interface IpcMessagesToMain
  extends AccessibilityMessagesToMain,
    AccountMessagesToMain,
    BrowserMessagesToMain,
    ComputerMessagesToMain,
    ControlMessagesToMain,
    ModelMessagesToMain,
    OutputMessagesToMain,
    PanelMessagesToMain,
    SessionMessagesToMain,
    ShellMessagesToMain,
    SoundMessagesToMain,
    SpeechMessagesToMain,
    TextTaskMessagesToMain,
    UsageMessagesToMain,
    WorkflowMessagesToMain,
    RelayedToMainWindow,
    RelayedToPanel,
    RelayedToCommandFeed {}

/** One-way messages to the main window as well as the panel. Windows read one value, so each has at most one. */
interface MessagesToWindows
  extends AccountMessagesToWindows,
    AiHistoryMessagesToWindows,
    ConnectorMessagesToWindows,
    ControlMessagesToWindows,
    ModelMessagesToWindows,
    OutputMessagesToWindows,
    ShellMessagesToWindows,
    SkillMessagesToWindows,
    SoundMessagesToWindows,
    SpeechMessagesToWindows,
    TextTaskMessagesToWindows,
    WorkflowMessagesToWindows {}

export interface MessagesToMainWindow
  extends MessagesToWindows,
    AccessibilityMessagesToMainWindow,
    AccountMessagesToMainWindow,
    ControlMessagesToMainWindow,
    OutputMessagesToMainWindow,
    PanelMessagesToMainWindow,
    ShellMessagesToMainWindow,
    SpeechMessagesToMainWindow,
    UsageMessagesToMainWindow,
    RelayedToMainWindow {}

export interface MessagesToPanel
  extends MessagesToWindows,
    AccessibilityMessagesToPanel,
    BrowserMessagesToPanel,
    ControlMessagesToPanel,
    OutputMessagesToPanel,
    PanelMessagesToPanel,
    ShellMessagesToPanel,
    ShortcutMessagesToPanel,
    SpeechMessagesToPanel,
    TextTaskMessagesToPanel,
    WorkflowMessagesToPanel,
    RelayedToPanel {}

export interface MessagesToCommandFeed
  extends ControlMessagesToCommandFeed,
    OutputMessagesToCommandFeed,
    RelayedToCommandFeed {}

export interface MessagesToBrowser
  extends Pick<ShellMessagesToWindows, 'settings-changed'>,
    BrowserMessagesToBrowser {}

/** Whatever a window may hear, for those who don't know which one they are in. */
export interface IpcMessagesToWindow
  extends MessagesToMainWindow,
    MessagesToPanel,
    MessagesToCommandFeed,
    MessagesToBrowser {}

export type { DevicesUpdate, ListPiece } from './account.ts'
export type { ExportOutcome } from './ai-history.ts'
export type { Bridge, PageValues } from './bridge.ts'
export type { ChosenPath, FormFactor, PathChoice, PrivacyPane, SystemInfo } from './computer.ts'
export type { ControlResult } from './controls.ts'
export type { ModelCatalogue, ModelRecommendation } from './models.ts'
export type { PanelLaunch } from './panel.ts'
export { type PanelDeviceSettings, type PanelToggle, relayedChannels } from './relayed.ts'
export type { KeptTokens, UserAuthData } from './session.ts'
export type { Notice, SignInLoadFailure, Theme } from './shell.ts'
export type { ShortcutCheck, ShortcutFailure } from './shortcuts.ts'
export type { FeatureUse, FeedbackDetails, FeedbackOutcome, TextGenerationUse } from './usage.ts'
export type { ScheduledRunRequest, WorkflowMessagesToWindows, WorkspaceFolders } from './workflows.ts'

type AnyFunction = (...args: never[]) => unknown

/** A channel table whose rows are functions; `Channel<T>` are its names. */
export type Channel<Table> = keyof Table & string
export type ArgumentsOf<Table, Name extends keyof Table> = Table[Name] extends AnyFunction
  ? Parameters<Table[Name]>
  : never
export type AnswerOf<Table, Name extends keyof Table> = Table[Name] extends AnyFunction
  ? Awaited<ReturnType<Table[Name]>>
  : never
/** The one value that a message to a window carries, or `undefined`. */
export type PayloadOf<Table, Name extends keyof Table> = ArgumentsOf<Table, Name>[0]
