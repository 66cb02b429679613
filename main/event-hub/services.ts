import type {
  AutomationServices,
  BegunServices,
  BrowserServices,
  ControlServices,
  DesktopServices,
  ExtensionServices,
  HistoryServices,
  ModelServices,
  ProjectServices,
  RecorderServices,
  ScheduleServices,
  ShellServices,
  SpeechServices,
  TeachingServices,
  TextServices,
  WhisperServices,
  WorkflowServices,
} from '#main/services'
import type { RemoteCommands } from '#main/shell/remote-commands'
import type { AccountRecords, UserScope } from './account/index.ts'
import type { PanelWorkflows } from './panel-workflows.ts'
import type { RemoteControl } from './remote-control.ts'

/** Everybody who may take part in what the hub passes on or sets off. */
export interface HubServices
  extends ShellServices,
    AutomationServices,
    DesktopServices,
    ControlServices,
    ModelServices,
    HistoryServices,
    BegunServices,
    ExtensionServices,
    ProjectServices,
    RecorderServices,
    ScheduleServices,
    TextServices,
    SpeechServices,
    TeachingServices,
    WhisperServices,
    BrowserServices,
    WorkflowServices {
  readonly userScope: UserScope
  readonly accountRecords: AccountRecords
  readonly remoteControl: RemoteControl
  readonly remoteCommands: RemoteCommands
  readonly panelWorkflows: PanelWorkflows
}
