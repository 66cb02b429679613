/** The thread that ends a web page which keeps the main process from hearing anything else. */
export { PageField, QUESTION, type WatchMemory, type WatchMessage } from './protocol.ts'
