import { MicrophoneInputSelect } from '#renderer/speech'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { SwitchWidget } from '../widgets.tsx'

const Microphone = ({ definition, value }: SettingWidgetProps) => (
  <MicrophoneInputSelect definition={definition} value={typeof value === 'string' ? value : null} />
)

/** How a device takes spoken commands. */
const ofDevice = (id: string, labelKey: string, descriptionKey: string): SettingDefinition => ({
  id,
  section: 'device',
  subSection: 'microphone',
  store: 'device',
  path: id,
  labelKey,
  descriptionKey,
})

/** How Norvanta hears people. */
export const speech: SettingsSubject = {
  settings: [
    {
      id: 'microphoneInput',
      section: 'device',
      subSection: 'microphone',
      store: 'local',
      path: 'preferredAudioInputDeviceId',
      labelKey: 'common:microphone.edit.input.title',
      descriptionKey: 'common:microphone.edit.input.description',
    },
    ofDevice(
      'isAutoListen',
      'common:microphone.edit.autoStart.title',
      'common:microphone.edit.autoStart.description',
    ),
    ofDevice(
      'isOptimisticVoiceModel',
      'common:microphone.edit.optimistic.option',
      'common:microphone.edit.optimistic.description',
    ),
    ofDevice(
      'isNLUCommandsEnabled',
      'common:microphone.edit.intelligent.title',
      'common:microphone.edit.intelligent.description',
    ),
  ],
  widgets: {
    microphoneInput: Microphone,
    isAutoListen: SwitchWidget,
    isOptimisticVoiceModel: SwitchWidget,
    isNLUCommandsEnabled: SwitchWidget,
  },
  subSections: { microphone: { labelKey: 'common:microphone.settings' } },
}
