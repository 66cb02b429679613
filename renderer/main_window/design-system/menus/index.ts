/** One look for all menus: of the sidebar, of the settings, and of what pops up in the panel. */
export * from './menu-styles.ts'
