type Listener = (id: string) => void

const listeners = new Set<Listener>()

/** Somebody is to be led to an element that isn't on the page, maybe because its list shows only some entries. */
export const askForElement = (id: string): void => {
  for (const listener of [...listeners]) listener(id)
}

/** The result ends it. */
export const onElementWanted = (listener: Listener): (() => void) => {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}
