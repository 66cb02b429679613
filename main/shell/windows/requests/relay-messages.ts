import type { BrowserWindow } from 'electron'
import { type OpenWindows, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import { relayedChannels } from '#shared/ipc'

/** Passes on what one window has to tell another. */
export const relayMessages = (windows: OpenWindows): void => {
  for (const [name, receiver] of Object.entries(relayedChannels)) {
    const channel = name as keyof typeof relayedChannels
    onIpcEvent(channel, (_event, ...payload) => {
      const window: BrowserWindow | null = windows[receiver]
      sendToRenderer(window, channel, ...payload)
    })
  }
}
