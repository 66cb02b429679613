import type { BrowserWindow } from 'electron'
import { createLogger, reportProblem } from '#main/node'
import { ENTRY_URL, isOwnPage } from '#main/shell/page'
import type { SignInLoadFailure } from '#shared/ipc'
import { getExternalLoadFailure, isLoginRoute } from './external-load-failure.ts'
import { followNavigation, type LoadFailure } from './follow-navigation.ts'

const logger = createLogger('[WINDOWS]:')

/**
 * The main window leaves the interface for the cloud's sign-in. This remembers where it came from, and
 * brings it back there when the outside page can't be shown.
 */
export class OutsidePages {
  private lastMainWindowAppUrl: string | null = null
  private pendingSignInFailure: SignInLoadFailure | null = null

  follow(window: BrowserWindow): void {
    this.lastMainWindowAppUrl = null
    followNavigation(window.webContents, {
      onOwnPage: (url) => {
        this.lastMainWindowAppUrl = url
      },
      onLoadFailure: (failure) => this.returnFrom(failure, window),
    })
  }

  /** Why the sign-in page couldn't be shown; whoever asks first gets it. */
  takeSignInFailure(): SignInLoadFailure | null {
    const failure = this.pendingSignInFailure
    this.pendingSignInFailure = null
    return failure
  }

  private returnFrom({ url, errorCode, errorDescription }: LoadFailure, window: BrowserWindow): void {
    const failure = getExternalLoadFailure(errorCode, url, ENTRY_URL)
    if (!failure || window.isDestroyed()) return
    const { host } = failure
    logger.warn(`Main window failed to load ${host}: ${errorDescription} (${errorCode})`)
    reportProblem({
      level: 'warning',
      message: 'Main window failed to load an external page',
      extra: { host, errorCode, errorDescription },
    })
    const target = this.lastMainWindowAppUrl ?? ENTRY_URL
    this.pendingSignInFailure = isLoginRoute(target) ? failure : null
    // An outside page that never answered left ours in place, and loading the address that a window already
    // shows is only a jump within the page: it would go on waiting for the way out.
    if (isOwnPage(window.webContents.getURL())) {
      window.webContents.reload()
      return
    }
    window.loadURL(target).catch((error: unknown) => {
      logger.error('Failed to return to the app after a failed page load', error)
    })
  }
}
