const restorers = new Set<() => void>()

/** Remembers how to bring a store back to how it began. */
export const rememberStore = (restore: () => void): void => {
  restorers.add(restore)
}

export const restoreStores = (): void => {
  for (const restore of restorers) restore()
}
