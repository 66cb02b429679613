/** What people change in the panel while they work with it. */
export { PanelQuickSettings } from './panel-quick-settings.tsx'
export { PanelSettingsButton } from './panel-settings-button.tsx'
