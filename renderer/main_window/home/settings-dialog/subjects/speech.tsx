import { MicrophoneInputSelect } from '#renderer/speech'
import type { SettingsSubject, SettingWidgetProps } from '../registry.ts'

const Microphone = ({ definition, value }: SettingWidgetProps) => (
  <MicrophoneInputSelect definition={definition} value={typeof value === 'string' ? value : null} />
)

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
  ],
  widgets: { microphoneInput: Microphone },
  subSections: { microphone: { labelKey: 'common:microphone.settings' } },
}
