import { existsSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { App } from 'electron'
import { isMsixPackage, type Runtime } from '#main/shell/system'
import type { LocalAppSettings } from '#shared/settings'

/** Opens the application when the person signs in to the computer, unless they don't want that. */
export class AutoStartService {
  readonly #settings: { getLocalSettings(): Partial<LocalAppSettings> }
  readonly #app: Pick<App, 'isPackaged' | 'setLoginItemSettings'>
  readonly #runtime: Runtime

  constructor(
    settings: { getLocalSettings(): Partial<LocalAppSettings> },
    app: Pick<App, 'isPackaged' | 'setLoginItemSettings'>,
    runtime: Runtime,
  ) {
    this.#settings = settings
    this.#app = app
    this.#runtime = runtime
  }

  /** A Store package is started by Windows itself, and a development run must not register anything. */
  setupAutoStart(): void {
    if (!this.#app.isPackaged || isMsixPackage(this.#runtime)) return
    this.#app.setLoginItemSettings({
      openAtLogin: this.#settings.getLocalSettings().autoStartOnStartup !== false,
      ...this.#launcher(),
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
