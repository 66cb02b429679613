export { buildControlServices, type ControlServices } from './control.ts'
export { buildDesktopServices, type DesktopServices } from './desktop.ts'
export { buildModelServices, type ModelServices } from './models.ts'
export { buildShellServices, type ShellServices } from './shell.ts'
