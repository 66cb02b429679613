/**
 * Everything that windows and the main process say to each other, as types.
 *
 * Three tables, one for each kind of message. A row belongs to the subsystem whose main side answers
 * or sends it, so every subsystem keeps its rows in a file of its own and joins them here in one line.
 */
import type {
  AccessibilityMessagesToMain,
  AccessibilityMessagesToWindow,
  AccessibilityRequests,
} from './accessibility.ts'
import type { AccountMessagesToMain, AccountMessagesToWindow, AccountRequests } from './account.ts'
import type { AiHistoryMessagesToWindow, AiHistoryRequests } from './ai-history.ts'
import type { ComputerMessagesToMain, ComputerRequests } from './computer.ts'
import type { ControlMessagesToMain, ControlMessagesToWindow, ControlRequests } from './controls.ts'
import type { ModelMessagesToMain, ModelMessagesToWindow, ModelRequests } from './models.ts'
import type { OutputMessagesToMain, OutputMessagesToWindow, OutputRequests } from './outputs.ts'
import type { PanelMessagesToMain, PanelMessagesToWindow, PanelRequests } from './panel.ts'
import type { SessionMessagesToMain, SessionMessagesToWindow, SessionRequests } from './session.ts'
import type { ShellMessagesToMain, ShellMessagesToWindow, ShellRequests } from './shell.ts'
import type { ShortcutMessagesToMain, ShortcutMessagesToWindow, ShortcutRequests } from './shortcuts.ts'
import type { SoundMessagesToMain, SoundMessagesToWindow } from './sounds.ts'
import type { TextTaskMessagesToMain, TextTaskMessagesToWindow, TextTaskRequests } from './text-tasks.ts'
import type { UsageMessagesToMain, UsageMessagesToWindow } from './usage.ts'
import type { WorkflowMessagesToMain, WorkflowMessagesToWindow } from './workflows.ts'

/** Requests of a window that the main process answers. */
export interface IpcRequests
  extends ShellRequests,
    SessionRequests,
    ComputerRequests,
    AccountRequests,
    AccessibilityRequests,
    OutputRequests,
    ShortcutRequests,
    ControlRequests,
    PanelRequests,
    ModelRequests,
    TextTaskRequests,
    AiHistoryRequests {}

/** One-way messages of a window to the main process. */
export interface IpcMessagesToMain
  extends ShellMessagesToMain,
    SoundMessagesToMain,
    SessionMessagesToMain,
    AccountMessagesToMain,
    AccessibilityMessagesToMain,
    OutputMessagesToMain,
    ShortcutMessagesToMain,
    ControlMessagesToMain,
    ComputerMessagesToMain,
    PanelMessagesToMain,
    UsageMessagesToMain,
    WorkflowMessagesToMain,
    ModelMessagesToMain,
    TextTaskMessagesToMain {}

/** One-way messages of the main process to a window. Windows read one value, so each has at most one. */
export interface IpcMessagesToWindow
  extends ShellMessagesToWindow,
    SoundMessagesToWindow,
    SessionMessagesToWindow,
    AccountMessagesToWindow,
    AccessibilityMessagesToWindow,
    OutputMessagesToWindow,
    ShortcutMessagesToWindow,
    ControlMessagesToWindow,
    PanelMessagesToWindow,
    UsageMessagesToWindow,
    WorkflowMessagesToWindow,
    ModelMessagesToWindow,
    TextTaskMessagesToWindow,
    AiHistoryMessagesToWindow {}

export type { DevicesUpdate } from './account.ts'
export type { ExportOutcome } from './ai-history.ts'
export type { Bridge, PageValues } from './bridge.ts'
export type { FormFactor, PrivacyPane, SystemInfo } from './computer.ts'
export type { ControlResult } from './controls.ts'
export type { ModelCatalogue, ModelRecommendation } from './models.ts'
export type { PanelLaunch } from './panel.ts'
export type { UserAuthData } from './session.ts'
export type { SignInLoadFailure, Theme } from './shell.ts'
export type { PanelToggle, ShortcutCheck, ShortcutFailure } from './shortcuts.ts'
export type { FeatureUse, FeedbackOutcome, TextGenerationUse } from './usage.ts'
export type { ScheduledRunRequest } from './workflows.ts'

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
