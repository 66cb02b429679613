import type { ToldList } from '#shared/ipc'

/** A list as the main process sends it to a window that hasn't got it yet. */
export const toldList = <Entry>(entries: readonly Entry[]): ToldList<Entry> => ({ number: 0, entries })
