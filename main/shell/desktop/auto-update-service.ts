import type { App, AutoUpdater, Dialog } from 'electron'
import { createLogger, isMsixPackage, type Runtime, reportProblem } from '#main/node'
import type { BuildFlags } from '#shared/build'
import { i18n } from '#shared/localization'

const logger = createLogger('[AUTO UPDATER]')
const FIRST_CHECK_MS = 30_000
const CHECK_INTERVAL_MS = 3_600_000
/** One failure, or two, may be a computer that is offline. */
const REPORTED_FAILURE = 3

/** Places of the buttons. */
const RESTART = 0
const LATER = 1

interface UpdateServices {
  readonly app: Pick<App, 'isPackaged' | 'getVersion' | 'quit'>
  readonly autoUpdater: AutoUpdater
  readonly dialog: Pick<Dialog, 'showMessageBox'>
  readonly windows: { setQuitting(isQuitting: boolean): void }
  readonly runtime: Runtime & { readonly arch: string }
  readonly flags: BuildFlags
  /** Host of the update feed, without a trailing "/". */
  readonly updateUrl: string
}

/** Looks for new versions, has them downloaded and offers to restart into them. */
export class AutoUpdateService {
  readonly #services: UpdateServices
  #isQuitingForUpdate = false
  #failures = 0
  #offeredRelease = ''

  constructor(services: UpdateServices) {
    this.#services = services
  }

  /** True from the moment in which the person chose to restart. */
  get isUpdating(): boolean {
    return this.#isQuitingForUpdate
  }

  /** `prepare` may end what must not be cut off; the installation waits for it. */
  checkAndUpdate(prepare?: () => Promise<void>): void {
    const { app, autoUpdater, runtime, flags, updateUrl } = this.#services
    const isMsix = isMsixPackage(runtime)
    logger.info('disabled:', flags.disableAutoUpdater, 'MSIX package:', isMsix)
    if (flags.disableAutoUpdater || isMsix || !app.isPackaged) return

    const system = `${runtime.platform}_${runtime.arch}`
    const feedURL = `${updateUrl}/update/${system}/${app.getVersion()}`
    autoUpdater.on('update-not-available', () => {
      this.#failures = 0
    })
    autoUpdater.on('error', (error) => this.#countFailure(error, feedURL))
    autoUpdater.on('update-downloaded', (_event, releaseNotes, releaseName) => {
      this.#failures = 0
      this.#offer(releaseNotes, releaseName, prepare).catch((error: unknown) =>
        logger.error('The update could not be offered', error),
      )
    })

    logger.info('Checking for updates', system, app.getVersion())
    autoUpdater.setFeedURL({ url: feedURL })
    setInterval(() => autoUpdater.checkForUpdates(), CHECK_INTERVAL_MS)
    setTimeout(() => autoUpdater.checkForUpdates(), FIRST_CHECK_MS)
  }

  async #offer(releaseNotes: string, releaseName: string, prepare?: () => Promise<void>): Promise<void> {
    // Until the restart each check finds the same version again; asking every hour would only disturb.
    if (releaseName && releaseName === this.#offeredRelease) return
    this.#offeredRelease = releaseName

    const { dialog, runtime } = this.#services
    const { response } = await dialog.showMessageBox({
      type: 'info',
      buttons: [i18n.t('common:newVersion.restart'), i18n.t('common:newVersion.later')],
      // It may open while the person dictates or types: no stray key may restart the application.
      defaultId: LATER,
      cancelId: LATER,
      title: i18n.t('common:newVersion.title'),
      message: (runtime.platform === 'win32' && releaseNotes) || releaseName,
      detail: i18n.t('common:newVersion.detail'),
    })
    if (response === RESTART) await this.#restart(prepare)
  }

  async #restart(prepare?: () => Promise<void>): Promise<void> {
    const { app, autoUpdater, runtime, windows } = this.#services
    this.#isQuitingForUpdate = true
    try {
      await prepare?.()
    } catch (error) {
      logger.warn('The preparation of the update failed', error)
    }
    // The windows are closed before the application hears that it quits, and one of them would only hide.
    windows.setQuitting(true)
    autoUpdater.quitAndInstall()
    if (runtime.platform === 'darwin') app.quit()
  }

  #countFailure(error: Error, feedURL: string): void {
    this.#failures++
    logger.warn(`Error (failure #${this.#failures})`, error)
    if (this.#failures !== REPORTED_FAILURE) return
    const { app, runtime } = this.#services
    reportProblem({
      message: 'Updates fail again and again',
      error,
      extra: {
        platform: runtime.platform,
        appVersion: app.getVersion(),
        feedURL,
        consecutiveFailures: this.#failures,
      },
    })
  }
}
