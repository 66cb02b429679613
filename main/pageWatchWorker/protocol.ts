/**
 * Memory that the main thread and the watching one see at the same time. Messages wouldn't do: the main thread
 * sends none while a page holds it up.
 */
export type WatchMemory = Int32Array<SharedArrayBuffer>

/** Where the number of the question stands that our windows have yet to answer; zero when there is none. */
export const QUESTION = 0

/** Facts of one web page, by their places in the page's own memory. */
export const PageField = {
  /** The number of its process; zero while it has none. */
  processId: 0,
  /** How much the main thread has heard of it. */
  news: 1,
  /** One when its process was ended since it held everything up. */
  isEnded: 2,
} as const

export type PageMemory = Int32Array<SharedArrayBuffer>

/** Without memory the page has gone. */
export interface WatchMessage {
  readonly id: number
  readonly page?: PageMemory
}
