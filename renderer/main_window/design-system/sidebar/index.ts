/** The main window's navigation, the window body that holds it, and the look of menus. */
export type { SidebarItem, SidebarSubItem } from './menu-items.tsx'
export {
  MENU_ICON_SIZE,
  MenuActiveBar,
  MenuLabelText,
  MenuTruncate,
  MixinMenuItemLabel,
  MixinMenuItemRow,
  MixinMenuSubItemLabel,
  MixinMenuSubItemRow,
  MixinPopoverSurface,
} from './menu-styles.ts'
export { SidebarContainer } from './sidebar-container.tsx'
export { SidebarNavigationMenu } from './sidebar-navigation-menu.tsx'
export { useSidebarStore } from './sidebar-store.ts'
