import { useDeviceStore } from '#renderer/controls'
import type { SettingsSubject } from '../registry.ts'
import { SwitchWidget } from '../widgets.tsx'
import { DictationModelSetting } from './dictation-model-setting.tsx'

/** What writes down what people dictate, better than the recogniser of their commands. */
export const whisper: SettingsSubject = {
  settings: [
    {
      id: 'isEnhancedDictation',
      section: 'device',
      subSection: 'dictation',
      store: 'device',
      path: 'isEnhancedDictation',
      labelKey: 'common:dictation.enhanced.title',
      descriptionKey: 'common:dictation.enhanced.description',
    },
    {
      id: 'dictationModel',
      section: 'device',
      subSection: 'dictation',
      store: 'local',
      path: 'dictationModel',
      labelKey: 'common:dictation.model.title',
      descriptionKey: 'common:dictation.model.description',
      // The models of another computer can't be seen from here.
      isFor: ({ id }) => id === useDeviceStore.getState().virtualDeviceId,
    },
  ],
  widgets: { isEnhancedDictation: SwitchWidget, dictationModel: DictationModelSetting },
}
