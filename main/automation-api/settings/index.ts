/** The person's settings, for other programs. */
export { createSettingsRoutes, type SettingsParts } from './settings-routes.ts'
