import type { BrowserWindow } from 'electron'
import type {
  IpcMessagesToWindow,
  MessagesToBrowser,
  MessagesToCommandFeed,
  MessagesToMainWindow,
  MessagesToPanel,
} from '#shared/ipc'

declare const messages: unique symbol

/** A window that is known by the messages it receives; they exist for the compiler alone. */
type Receiver<Table> = BrowserWindow & { readonly [messages]?: Table }

export type MainWindow = Receiver<MessagesToMainWindow>
export type PanelWindow = Receiver<MessagesToPanel>
export type CommandWindow = Receiver<MessagesToCommandFeed>
export type BrowserStripWindow = Receiver<MessagesToBrowser>

/** The messages that a window may be sent: any for a plain `BrowserWindow`, the common ones for one of several. */
export type MessagesOf<Window> = Window extends { readonly [messages]?: infer Table }
  ? NonNullable<Table>
  : IpcMessagesToWindow

/** Norvanta's own windows, as far as they are open. */
export interface OpenWindows {
  readonly mainWindow: MainWindow | null
  readonly panelWindow: PanelWindow | null
  readonly commandWindow: CommandWindow | null
}
