/** The lines of settings pages, and those that bring the control for a setting along. */

export { SelectSettingsRow, SwitchSettingsRow } from './choice-settings-rows.tsx'
export {
  DefinitionSettingsRow,
  /** @public */ type SettingControl,
  type SettingDefinition,
} from './definition-settings-row.tsx'
export { SettingsButtonContainer } from './settings-button-container.ts'
export { SettingsGroup } from './settings-group.ts'
export { SettingsRow } from './settings-row.tsx'
export { SliderSettingsRow } from './slider-settings-row.tsx'
export { EditableTextSettingsRow, TextSettingsRow } from './text-settings-rows.tsx'
