import { type BrowserWindow, type IpcMainEvent, type IpcMainInvokeEvent, ipcMain } from 'electron'
import type { AnswerOf, ArgumentsOf, Channel, IpcMessagesToMain, IpcRequests } from '#shared/ipc'
import type { MainWindow, MessagesOf, OpenWindows, PanelWindow } from './receivers.ts'
import { mayEnter } from './sender.ts'

/** Answers a request of the windows. A channel has one handler; what it throws fails the request. */
export const handleIpcInvoke = <Name extends Channel<IpcRequests>>(
  channel: Name,
  handler: (
    event: IpcMainInvokeEvent,
    ...args: ArgumentsOf<IpcRequests, Name>
  ) => AnswerOf<IpcRequests, Name> | Promise<AnswerOf<IpcRequests, Name>>,
): void => {
  ipcMain.handle(channel, (event, ...args) => {
    if (!mayEnter(event.senderFrame, channel)) throw new Error('Only pages of Norvanta are answered')
    return handler(event, ...(args as ArgumentsOf<IpcRequests, Name>))
  })
}

/** Listens to one-way messages of the windows; a channel may have several listeners. */
export const onIpcEvent = <Name extends Channel<IpcMessagesToMain>>(
  channel: Name,
  listener: (event: IpcMainEvent, ...args: ArgumentsOf<IpcMessagesToMain, Name>) => void,
): void => {
  ipcMain.on(channel, (event, ...args) => {
    if (mayEnter(event.senderFrame, channel))
      listener(event, ...(args as ArgumentsOf<IpcMessagesToMain, Name>))
  })
}

/** The same for what only the panel may tell. It takes what people say, and has it typed into other programs. */
export const onPanelEvent = <Name extends Channel<IpcMessagesToMain>>(
  windows: { readonly panelWindow: PanelWindow | null },
  channel: Name,
  listener: (event: IpcMainEvent, ...args: ArgumentsOf<IpcMessagesToMain, Name>) => void,
): void =>
  onIpcEvent(channel, (event, ...args) => {
    if (event.sender === windows.panelWindow?.webContents) listener(event, ...args)
  })

/** Sends a one-way message; to a window that isn't there it does nothing, and the message is lost. */
export const sendToRenderer = <Window extends BrowserWindow, Name extends Channel<MessagesOf<Window>>>(
  window: Window | null | undefined,
  channel: Name,
  ...args: ArgumentsOf<MessagesOf<Window>, Name>
): void => {
  if (window && !window.isDestroyed()) window.webContents.send(channel, ...args)
}

type BothWindows = MessagesOf<MainWindow | PanelWindow>

/** Sends a one-way message to the main window and to the panel, as far as they are there. */
export const tellWindows = <Name extends Channel<BothWindows>>(
  { mainWindow, panelWindow }: Pick<OpenWindows, 'mainWindow' | 'panelWindow'>,
  channel: Name,
  ...args: ArgumentsOf<BothWindows, Name>
): void => {
  sendToRenderer(mainWindow, channel, ...args)
  sendToRenderer(panelWindow, channel, ...args)
}
