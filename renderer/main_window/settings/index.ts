/** The settings of this computer and of the account's devices: stored, edited and shown. */
export { AppearanceQuickRows, AppearanceSettings } from './appearance-settings.tsx'
export {
  selectDeviceForSettings,
  useDeviceSettingsStore,
} from './device-settings-store.ts'
export { saveFeature, switchFeature, useFeatureSwitch } from './feature-switch.ts'
export { followSettings, seedSettings } from './follow-settings.ts'
export { useLocalSettingsStore } from './local-settings-store.ts'
export { QuickSetting, QuickSettings } from './quick-setting.tsx'
export {
  /** @public */ changedLocalAppSettings,
  readLocalAppSettings,
  saveLocalAppSettings,
} from './stored-settings.ts'
