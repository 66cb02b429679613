import { join } from 'node:path'
import { app, protocol } from 'electron'
import { createLogger, keepLogIn, reportProblem, runTool } from '#main/node'
import { findDeepLink } from '#main/shell/deep-links'
import { PAGE_SCHEME } from '#main/shell/page'
import { buildServices, finish, serveInstaller, startUp, userDataFolder } from '#main/start-up'
import { getDesktopEnvironmentIdentity, LIB_VERSION } from '#shared/build'

/** Holds the built programs: this one, the start-up script of windows, and their page. */
const programFolder = join(import.meta.dirname, '..')

const run = (): void => {
  const services = buildServices(programFolder)
  const { windows, deepLinks } = services

  const showOrCreateMainWindow = () => {
    if (!windows.mainWindow) windows.initializeWindows()
    windows.showMainWindow()
  }
  const receiveLinkOf = (argv: readonly string[]): boolean => {
    const link = findDeepLink(argv)
    if (link !== undefined) deepLinks.receiveDeepLink(link)
    return link !== undefined
  }

  // Links reach a running application through a second start of it, on macOS through an event.
  receiveLinkOf(process.argv)
  app.on('open-url', (event, link) => {
    event.preventDefault()
    deepLinks.receiveDeepLink(link)
  })
  app.on('second-instance', (_event, argv) => {
    if (!receiveLinkOf(argv) && app.isReady()) showOrCreateMainWindow()
  })
  app.on('activate', showOrCreateMainWindow)

  // Only a window that knows that the application ends may really close.
  app.on('before-quit', () => windows.setQuitting(true))
  app.on('will-quit', (event) => {
    const finished = finish(services)
    if (!finished) return
    event.preventDefault()
    finished.finally(() => app.exit())
  })
  app.on('window-all-closed', () => {
    if (process.platform !== 'darwin') app.quit()
  })

  // Texts of the first windows and menus; they are read while the framework gets ready.
  const language = services.locales.applyStoredLanguage()
  Promise.all([app.whenReady(), language]).then(() => startUp(services))
}

process.on('uncaughtException', (error) => reportProblem({ message: 'Uncaught error', error }))
process.on('unhandledRejection', (error) => reportProblem({ message: 'Unhandled rejection', error }))

protocol.registerSchemesAsPrivileged([
  {
    scheme: PAGE_SCHEME,
    privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true, codeCache: true },
  },
])
// Windows shows notifications only of programs that it knows. An installed build has the name of its shortcuts already.
if (!app.isPackaged) app.setAppUserModelId(getDesktopEnvironmentIdentity().appId)
const folder = userDataFolder(app, process)
if (folder) app.setPath('userData', folder)
// An installed program has no console that anybody sees.
if (app.isPackaged) keepLogIn(app.getPath('logs'))
createLogger('[Index]:').info(`Norvanta ${LIB_VERSION}`)
const installerServed = serveInstaller(process, runTool)
if (installerServed) installerServed.then(() => app.quit())
else if (app.requestSingleInstanceLock()) run()
else app.quit()
