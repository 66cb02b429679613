/** In the place of `zustand` in unit tests: the same, but its stores can go back to how they began. */
import { create as createStore } from 'zustand/react'
import type { StateCreator } from 'zustand/vanilla'
import { rememberStore } from './remembered-stores.ts'

export { useStore } from 'zustand/react'
export * from 'zustand/vanilla'

const createRemembered = (creator?: StateCreator<unknown>) => {
  if (!creator) return createRemembered
  const store = createStore(creator)
  rememberStore(() => store.setState(store.getInitialState(), true))
  return store
}

export const create = createRemembered as typeof createStore
