export { buildControlServices, type ControlServices } from './control.ts'
export { buildDesktopServices, type DesktopServices } from './desktop.ts'
export { buildShellServices, type ShellServices } from './shell.ts'
