/**
 * The main process's side of the channels in `#shared/ipc`. Only the top frame of a window with our own page is served.
 *
 * For others:
 * - `handleIpcInvoke`, `onIpcEvent`: answer a request, hear a message; `onPanelEvent` where only the panel may tell
 * - `tellWindows`, `sendToRenderer`: a message to the main window and the panel, or to one window
 * - `ListTeller`: a list that may hold thousands of entries, sent only when it has changed
 */
export { ListTeller } from './list-teller.ts'
export type {
  BrowserStripWindow,
  CommandWindow,
  MainWindow,
  MessagesOf,
  OpenWindows,
  PanelWindow,
} from './receivers.ts'
export { handleIpcInvoke, onIpcEvent, onPanelEvent, sendToRenderer, tellWindows } from './wrappers.ts'
