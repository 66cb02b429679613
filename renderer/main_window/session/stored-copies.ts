/**
 * Copies of what the cloud holds, in local storage: they serve while the cloud doesn't answer, and the
 * other windows read them. A sign-out removes them all.
 */

/** Null when there is none, or none that can be read. */
export const readCopy = (key: string): unknown => {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null')
  } catch (error) {
    console.error(`The stored ${key} can't be read:`, (error as Error).name)
    return null
  }
}

export const readListCopy = <Entry extends object>(key: string): Entry[] => {
  const copy = readCopy(key)
  return Array.isArray(copy) ? copy.filter((entry) => typeof entry === 'object' && entry !== null) : []
}

export const writeCopy = (key: string, value: unknown): void => {
  try {
    localStorage.setItem(key, JSON.stringify(value))
  } catch (error) {
    // Storage is full. An old copy would pass for the present state, so there is rather none.
    localStorage.removeItem(key)
    console.error(`No room to store ${key}:`, (error as Error).name)
  }
}
