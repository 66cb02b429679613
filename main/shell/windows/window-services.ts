import type { App, BrowserWindow, Screen, Shell, SystemPreferences } from 'electron'
import type { LocalAppSettings } from '#shared/settings'
import type { DockVisibility } from './behaviour/dock-visibility.ts'
import type { WindowFactory } from './window-factory.ts'

/** What the windows need of the framework and of the application. */
export interface WindowServices {
  readonly app: App
  readonly windows: WindowFactory
  readonly dock: DockVisibility
  readonly screen: Screen
  /** Null where a window can have any shape by itself. */
  readonly HoldingView: (new () => BrowserWindow['contentView']) | null
  readonly shell: Shell
  readonly systemPreferences: SystemPreferences
  readonly settings: {
    getLocalSettings(): LocalAppSettings
    getThemeBackground(): string
  }
  readonly platform: NodeJS.Platform
  readonly translate: (key: string) => string
}
