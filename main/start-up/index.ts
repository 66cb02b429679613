import { reportProblem } from '#main/node'
import type { Services } from './services.ts'
import {
  answerWindows,
  applyTheme,
  connectServices,
  createMainWindow,
  createMenus,
  endLeftoverServers,
  fetchBestServers,
  followHeldKeys,
  followPrograms,
  followSounds,
  limitPages,
  loadStores,
  lookForUpdates,
  noteMemory,
  openPendingLink,
  registerLinks,
  registerShortcuts,
  removeLeftFiles,
  type Step,
  serveBrowser,
  serveDictation,
  serveInterface,
  serveModels,
  servePrograms,
  serveTextTasks,
  serveWorkflows,
  showMainWindow,
  startAtLogin,
  startKeyboard,
} from './steps.ts'

export { serveInstaller } from './installer-start.ts'
export { finish } from './last-steps.ts'
export { buildServices } from './services.ts'
export { userDataFolder } from './user-data.ts'

/**
 * What happens once the framework is ready, from top to bottom. A subsystem joins with a line of its own,
 * in the place where it must start. No step waits, so a window's first request finds every handler.
 */
const steps: readonly Step[] = [
  serveInterface,
  limitPages,
  applyTheme,
  startKeyboard,
  followSounds,
  connectServices,
  followPrograms,
  noteMemory,
  loadStores,
  createMainWindow,
  createMenus,
  showMainWindow,
  startAtLogin,
  lookForUpdates,
  registerLinks,
  registerShortcuts,
  followHeldKeys,
  serveDictation,
  answerWindows,
  openPendingLink,
  endLeftoverServers,
  removeLeftFiles,
  serveModels,
  serveTextTasks,
  serveWorkflows,
  servePrograms,
  serveBrowser,
  fetchBestServers,
]

/** Takes every step. One that fails is reported and doesn't keep the others from their work. */
export const startUp = (services: Services): void => {
  for (const step of steps) {
    try {
      step(services)
    } catch (error) {
      reportProblem({ message: `The start-up step "${step.name}" failed`, error })
    }
  }
}
