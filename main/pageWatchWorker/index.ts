/** What the thread that watches over web pages and its owner share. */
export { PageField, QUESTION, type WatchMemory, type WatchMessage } from './protocol.ts'
