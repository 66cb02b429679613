import { create } from 'zustand'

interface SidebarState {
  isCollapsed: boolean
  toggleCollapsed(): void
  setCollapsed(isCollapsed: boolean): void
}

/** Whether the window's navigation shows its icons alone. */
export const useSidebarStore = create<SidebarState>()((set) => ({
  isCollapsed: false,
  toggleCollapsed: () => set(({ isCollapsed }) => ({ isCollapsed: !isCollapsed })),
  setCollapsed: (isCollapsed) => set({ isCollapsed }),
}))
