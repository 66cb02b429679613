import type { SettingDefinition, SettingsSubject } from '../registry.ts'
import { SwitchWidget } from '../widgets.tsx'

const setting = (id: string, labelKey: string, descriptionKey: string): SettingDefinition => ({
  id,
  section: 'device',
  subSection: 'microphone',
  store: 'device',
  path: id,
  labelKey,
  descriptionKey,
})

/** How a device takes spoken commands. */
export const voice: SettingsSubject = {
  settings: [
    setting(
      'isAutoListen',
      'common:microphone.edit.autoStart.title',
      'common:microphone.edit.autoStart.description',
    ),
    setting(
      'isOptimisticVoiceModel',
      'common:microphone.edit.optimistic.option',
      'common:microphone.edit.optimistic.description',
    ),
    setting(
      'isNLUCommandsEnabled',
      'common:microphone.edit.intelligent.title',
      'common:microphone.edit.intelligent.description',
    ),
  ],
  widgets: {
    isAutoListen: SwitchWidget,
    isOptimisticVoiceModel: SwitchWidget,
    isNLUCommandsEnabled: SwitchWidget,
  },
}
