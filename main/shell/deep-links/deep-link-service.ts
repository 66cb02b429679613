import { resolve } from 'node:path'
import type { App } from 'electron'
import { createLogger, isMsixPackage, type Runtime, reportProblem } from '#main/node'
import { sendToRenderer } from '#main/shell/ipc'
import { ENTRY_URL, isExternalUrl } from '#main/shell/page'
import type { WindowManagementService } from '#main/shell/windows'
import { getDesktopDeepLinkScheme, getDesktopDeepLinkSchemes } from '#shared/build'
import { systemClock, wait } from '#shared/lib'
import { isForMainWindow } from '#shared/routes'
import { normalizeDeepLinkRoute, withoutQuery } from './route.ts'

const logger = createLogger('[DeepLinkService]:')
const ROUTE_DELAY_MS = 1000

/** How this process was started. */
export interface Launch extends Runtime {
  /** True when the framework's own launcher runs the application from its source folder. */
  readonly defaultApp?: boolean
  readonly argv: readonly string[]
}

type Windows = Pick<WindowManagementService, 'mainWindow' | 'initializeWindows' | 'showMainWindow'>

/** The first link to the application among the arguments of a start. */
export const findDeepLink = (argv: readonly string[]): string | undefined =>
  argv.find((argument) =>
    getDesktopDeepLinkSchemes().some((scheme) => argument.toLowerCase().startsWith(`${scheme}:`)),
  )

/** Makes links to the application arrive here, and shows in the main window what they ask for. */
export class DeepLinkService {
  private initialized = false
  /** A link that arrived before the main window could show it; null once links are shown at once. */
  private pending: { link?: string } | null = {}
  private readonly app: Pick<App, 'setAsDefaultProtocolClient'>
  private readonly windows: Windows
  private readonly launch: Launch
  private readonly isAwaited: (link: string) => boolean

  /** With somebody who may wait for a link, and says whether it was for them. */
  constructor(
    app: Pick<App, 'setAsDefaultProtocolClient'>,
    windows: Windows,
    launch: Launch,
    isAwaited: (link: string) => boolean = () => false,
  ) {
    this.isAwaited = isAwaited
    this.app = app
    this.windows = windows
    this.launch = launch
  }

  initializeDeeplinks(): void {
    if (this.initialized) return
    this.initialized = true
    // A Store package names its schemes in its manifest.
    if (isMsixPackage(this.launch)) return
    const { defaultApp, execPath, argv } = this.launch
    const [, script] = argv
    for (const scheme of getDesktopDeepLinkSchemes()) {
      if (!defaultApp) this.app.setAsDefaultProtocolClient(scheme)
      else if (script) this.app.setAsDefaultProtocolClient(scheme, execPath, [resolve(script)])
    }
  }

  /** Takes a link from the system, at any time. */
  receiveDeepLink(link: string): void {
    if (this.pending) this.pending.link = link
    else void this.handleDeepLink(link)
  }

  /** Shows a page of the main window as a link to it would, at any time. */
  showPage(path: string): void {
    this.receiveDeepLink(`${getDesktopDeepLinkScheme()}://${path}`)
  }

  /** Ends the wait of the start-up: the link that arrived meanwhile is shown, once. */
  openPendingDeepLink(): void {
    const link = this.pending?.link
    this.pending = null
    if (link !== undefined) void this.handleDeepLink(link)
  }

  async handleDeepLink(link: string): Promise<void> {
    logger.info('Received deep link:', withoutQuery(link))
    if (this.isAwaited(link)) {
      this.windows.showMainWindow()
      return
    }
    const route = normalizeDeepLinkRoute(link)
    if (!this.windows.mainWindow) this.windows.initializeWindows()
    if (route === null || !isForMainWindow(route))
      reportProblem({
        message: 'Rejected invalid application deep link',
        extra: { linkLength: link.length },
      })
    else await this.show(route)
    this.windows.showMainWindow()
  }

  private async show(route: string): Promise<void> {
    const contents = this.windows.mainWindow?.webContents
    if (!contents) return
    // An outside page has no router to tell, and one that is still loading doesn't listen yet.
    if (isExternalUrl(contents.getURL()) || contents.isLoadingMainFrame()) {
      contents.loadURL(`${ENTRY_URL}#${route}`).catch((error: NodeJS.ErrnoException) => {
        if (error.code === 'ERR_ABORTED') return
        reportProblem({
          id: 'deep-link-failed-to-load',
          message: 'Error loading deep link',
          error,
          extra: { platform: this.launch.platform },
        })
      })
      return
    }
    await wait(systemClock, ROUTE_DELAY_MS)
    sendToRenderer(this.windows.mainWindow, 'shell-navigate', route)
  }
}
