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
