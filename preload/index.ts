import { contextBridge, ipcRenderer, webUtils } from 'electron'
import type { Bridge } from '#shared/ipc'
import { readPageArguments } from '#shared/page-values'

/**
 * Runs ahead of every page that a window loads, also of outside ones such as the sign-in. Only our own
 * page gets the bridge; the others find nothing.
 */
const page = readPageArguments(process.argv, location.href)

if (page) {
  const bridge: Bridge = {
    page,
    invoke: (channel, ...args) => ipcRenderer.invoke(channel, ...args),
    send: (channel, ...args) => ipcRenderer.send(channel, ...args),
    on: (channel, listener) => {
      const receive = (_event: unknown, payload: unknown) => listener(payload)
      ipcRenderer.on(channel, receive)
      return () => {
        ipcRenderer.removeListener(channel, receive)
      }
    },
    pathOf: (file) => webUtils.getPathForFile(file as File),
  }
  contextBridge.exposeInMainWorld('norvanta', bridge)
}
