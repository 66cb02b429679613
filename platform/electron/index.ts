/** The part of the desktop framework's module that Norvanta uses, over Node and Chromium. */
import { runtime } from './runtime.ts'

export { app } from './app/app.ts'
export { ipcMain } from './contents/ipc-main.ts'
export { BrowserWindow } from './windows/browser-window.ts'

export const protocol = {
  registerSchemesAsPrivileged: (schemes: readonly { scheme: string }[]) => {
    for (const { scheme } of schemes) runtime.addresses.register(scheme)
  },
  handle: (scheme: string, handler: (request: Request) => Response | Promise<Response>) => {
    runtime.server.handlers.set(scheme, handler)
  },
}
