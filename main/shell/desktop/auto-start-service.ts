import { existsSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { App } from 'electron'
import { isMsixPackage, type Runtime } from '#main/node'
import type { LocalAppSettings } from '#shared/settings'

type LoginItems = Pick<App, 'isPackaged' | 'getLoginItemSettings' | 'setLoginItemSettings'>

/** Opens the application when the person signs in to the computer, unless they don't want that. */
export class AutoStartService {
  readonly #settings: { getLocalSettings(): Partial<LocalAppSettings> }
  readonly #app: LoginItems
  readonly #runtime: Runtime

  constructor(
    settings: { getLocalSettings(): Partial<LocalAppSettings> },
    app: LoginItems,
    runtime: Runtime,
  ) {
    this.#settings = settings
    this.#app = app
    this.#runtime = runtime
  }

  /** A Store package is started by Windows itself, and a development run must not register anything. */
  setupAutoStart(): void {
    if (!this.#app.isPackaged || isMsixPackage(this.#runtime)) return
    const launcher = this.#launcher()
    // Who switched it off in the Task Manager keeps that: this runs after every change of any setting.
    const [registered] = this.#app.getLoginItemSettings(launcher).launchItems ?? []
    this.#app.setLoginItemSettings({
      openAtLogin: this.#settings.getLocalSettings().autoStartOnStartup !== false,
      enabled: registered?.enabled ?? true,
      ...launcher,
    })
  }

  /**
   * On Windows every version has a folder of its own, which the next update takes away. The installer puts
   * a launcher of the same name beside them that always starts the newest.
   */
  #launcher(): { path?: string } {
    const { platform, execPath } = this.#runtime
    const path = join(dirname(execPath), '..', basename(execPath))
    return platform === 'win32' && existsSync(path) ? { path } : {}
  }
}
