import type { ToldList } from '#shared/ipc'
import { latestAnswer } from '#shared/lib'

/** Asks for a long list, which the main process sends only when it isn't the one that came last. */
export const latestList = <Entry>(ask: (known?: number) => Promise<ToldList<Entry> | null>) => {
  let last: ToldList<Entry> | undefined
  return latestAnswer(async () => {
    // Another answer may come before this one.
    const known = last
    const list = (await ask(known?.number)) ?? known
    last = list
    return list?.entries ?? []
  })
}
