/** The main window's navigation, and the window body that holds it. */
export type { SidebarItem } from './menu-items.tsx'
export { SidebarContainer } from './sidebar-container.tsx'
export { SidebarNavigationMenu } from './sidebar-navigation-menu.tsx'
export { useSidebarStore } from './sidebar-store.ts'
