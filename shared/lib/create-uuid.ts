/** A fresh random id: unique, and nothing else. */
export const createUUID = (): string => crypto.randomUUID()
