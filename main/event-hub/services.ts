import type { NativeTheme } from 'electron'
import type { AccessibilityChannel } from '#main/control/accessibility'
import type { GlobalCustomControlsService } from '#main/control/custom-controls'
import type { OutputDeviceService } from '#main/control/output'
import type { GlobalShortcutService } from '#main/control/shortcuts'
import type { AutoStartService } from '#main/shell/desktop'
import type { SignalRConnectionService } from '#main/shell/hub-connection'
import type { RemoteCommands } from '#main/shell/remote-commands'
import type { LocaleService, SettingsService } from '#main/shell/settings'
import type { SoundFeedback } from '#main/shell/sound-feedback'
import type { JsonStore, LocalStores } from '#main/shell/stores'
import type { WindowManagementService } from '#main/shell/windows'
import type { AccountRecords, UserScope } from './account/index.ts'
import type { PanelWorkflows } from './panel-workflows.ts'
import type { RemoteControl } from './remote-control.ts'

/** Everybody who takes part in what the hub passes on or sets off. */
export interface HubServices {
  readonly windowManagementService: WindowManagementService
  readonly settingsService: SettingsService
  readonly locales: LocaleService
  readonly store: JsonStore
  readonly stores: LocalStores
  readonly userScope: UserScope
  readonly signalRConnectionService: SignalRConnectionService
  readonly accountRecords: AccountRecords
  readonly remoteControl: RemoteControl
  readonly remoteCommands: RemoteCommands
  readonly panelWorkflows: PanelWorkflows
  readonly sounds: SoundFeedback
  readonly accessibility: AccessibilityChannel
  readonly globalCustomControlsService: GlobalCustomControlsService
  readonly keyboardMouseService: OutputDeviceService
  readonly globalShortcutService: GlobalShortcutService
  readonly autoStartService: AutoStartService
  readonly systemTheme: Pick<NativeTheme, 'themeSource'>
}
