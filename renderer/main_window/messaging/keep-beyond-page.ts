import { isEqual } from 'es-toolkit'

/** Something of a page that the main process holds, too: the page may be lost at any moment. */
interface KeptState<State> {
  /** Gives the state of the last page; null when that isn't to come back. */
  recall(): Promise<State | null>
  restore(state: State): void
  read(): State
  /** Calls back whenever it may have changed, until the returned function is called. */
  follow(changed: () => void): () => void
  keep(state: State): void
}

/** Brings back what the last page held, and has it kept from now on. Returns the function that ends it. */
export const keepBeyondPage = <State>({
  recall,
  restore,
  read,
  follow,
  keep,
}: KeptState<State>): (() => void) => {
  let isOver = false
  let stop = () => {}
  const begin = async () => {
    let told: State | null = await recall()
    if (isOver) return
    try {
      if (told !== null) restore(told)
    } catch (error) {
      // What is written from now on is kept all the same.
      console.error('What the last page held is damaged:', error)
    }
    const tell = () => {
      const state = read()
      if (isEqual(state, told)) return
      told = state
      keep(state)
    }
    stop = follow(tell)
    // It may have changed meanwhile.
    tell()
  }
  begin().catch((error: unknown) =>
    console.error('What the last page held could not be brought back:', error),
  )
  return () => {
    isOver = true
    stop()
  }
}
