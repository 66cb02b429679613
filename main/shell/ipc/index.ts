export type {
  BrowserStripWindow,
  CommandWindow,
  MainWindow,
  MessagesOf,
  OpenWindows,
  PanelWindow,
} from './receivers.ts'
export { handleIpcInvoke, onIpcEvent, sendToRenderer } from './wrappers.ts'
