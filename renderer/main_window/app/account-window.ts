/** What the main window needs once somebody is signed in. Nobody else pays for it. */
export { SidebarLayout } from './chrome/sidebar-layout.tsx'
export { AuthenticatedLayout } from './session/authenticated-layout.tsx'
