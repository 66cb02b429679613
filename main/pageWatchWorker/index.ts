/** What the thread that watches over web pages and its owner share. */
export { PageField, type PageMemory, QUESTION, type WatchMemory, type WatchMessage } from './protocol.ts'
