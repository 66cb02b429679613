/** The window that stands above everything, from which people steer their computer. */
export { PanelAutoLauncher } from './device/index.ts'
export { useKeyboardWorkerStatus } from './keyboard/index.ts'
export { panelRoutes } from './routes.ts'
export { DesktopPanelProvider } from './store/index.ts'
export { PanelRootLayout } from './window/panel-root-layout.tsx'
