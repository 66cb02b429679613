import type { IpcMainEvent, IpcMainInvokeEvent, WebContents, WebFrameMain } from 'electron'
import type { AnswerOf, ArgumentsOf, Channel, IpcMessagesToMain, IpcRequests } from '#shared/ipc'

/**
 * What unit tests get for `import … from 'electron'` (see tests/harness/runner/electron.ts): importing the real package
 * outside its program would try to download that program. It holds the handlers that services register
 * and calls them as a window would.
 */
type Handler = (event: never, ...args: unknown[]) => unknown

const handlers = new Map<string, Handler>()
const listeners = new Map<string, Handler[]>()

/** @public The wrappers import it under the framework's name. */
export const ipcMain = {
  handle(channel: string, handler: Handler): void {
    if (handlers.has(channel)) throw new Error(`"${channel}" already has a handler`)
    handlers.set(channel, handler)
  },
  on(channel: string, listener: Handler): void {
    listeners.set(channel, [...(listeners.get(channel) ?? []), listener])
  },
}

/** @public The pages of tests stand in no window. */
export const BrowserWindow = { fromWebContents: () => null }

type Sender = Pick<WebFrameMain, 'url' | 'parent'> | null
const ownPage: Sender = { url: 'norvanta-app://app/#/', parent: null }

/** Asks as the page of a window does; rejects when the handler throws. */
export const invokeFromPage = async <Name extends Channel<IpcRequests>>(
  channel: Name,
  args: ArgumentsOf<IpcRequests, Name>,
  senderFrame: Sender = ownPage,
  sender?: WebContents,
): Promise<AnswerOf<IpcRequests, Name>> => {
  const handler = handlers.get(channel)
  if (!handler) throw new Error(`"${channel}" has no handler`)
  const event = { senderFrame, sender } as IpcMainInvokeEvent
  return (await handler(event as never, ...args)) as AnswerOf<IpcRequests, Name>
}

export const sendFromPage = <Name extends Channel<IpcMessagesToMain>>(
  channel: Name,
  args: ArgumentsOf<IpcMessagesToMain, Name>,
  senderFrame: Sender = ownPage,
  sender?: WebContents,
): void => {
  const event = { senderFrame, sender } as IpcMainEvent
  for (const listener of listeners.get(channel) ?? []) listener(event as never, ...args)
}

/** For a test that builds the services anew. */
export const forgetListeners = (): void => {
  handlers.clear()
  listeners.clear()
}
