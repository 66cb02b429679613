/** The pages on which people see and change what they added to the assistant. */
export { extensionsNavigation, sidebarIdOf } from './navigation.ts'
export { extensionRoutes } from './routes.ts'
