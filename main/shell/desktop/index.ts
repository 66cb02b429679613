/** What ties the application to the desktop: its menu, its icon in the tray, the start at login and the updates. */
export { setApplicationMenu } from './application-menu.ts'
export { AutoStartService } from './auto-start-service.ts'
export { AutoUpdateService } from './auto-update-service.ts'
export { quitAsked } from './quit-asked.ts'
export { TrayService } from './tray-service.ts'
