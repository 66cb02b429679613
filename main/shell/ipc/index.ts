export type {
  BrowserStripWindow,
  CommandWindow,
  MainWindow,
  MessagesOf,
  OpenWindows,
  PanelWindow,
} from './receivers.ts'
export { handleIpcInvoke, onIpcEvent, sendToRenderer, tellWindows } from './wrappers.ts'
