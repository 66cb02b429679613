import { create } from 'zustand'

interface FilterState {
  query: string
  favoritesOnly: boolean
  globalOnly: boolean
  setQuery(query: string): void
  setFavoritesOnly(isOn: boolean): void
  setGlobalOnly(isOn: boolean): void
}

/** What the list of commands is narrowed down to, also after a look at another tab. */
export const usePanelAppControlsFilterStore = create<FilterState>()((set) => ({
  query: '',
  favoritesOnly: false,
  globalOnly: false,
  setQuery: (query) => set({ query }),
  setFavoritesOnly: (favoritesOnly) => set({ favoritesOnly }),
  setGlobalOnly: (globalOnly) => set({ globalOnly }),
}))
