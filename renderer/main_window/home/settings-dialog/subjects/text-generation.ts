import { useDeviceStore } from '#renderer/controls'
import { ModelSelection } from '#renderer/text-generation'
import { TavicorDesktopVirtualDeviceTypeId } from '#shared/devices'
import type { SettingDefinition, SettingsSubject } from '../registry.ts'
import { InvertedSwitchWidget, SwitchWidget, TextWidget } from '../widgets.tsx'

const setting = (name: string, texts: string, more: Partial<SettingDefinition> = {}): SettingDefinition => ({
  id: name,
  section: 'device',
  subSection: 'genAI',
  store: 'device',
  path: `genAISettings.${name}`,
  labelKey: `common:textGeneration.${texts}.title`,
  descriptionKey: `common:textGeneration.${texts}.description`,
  // Only where Norvanta itself runs is there a model.
  isFor: ({ device }) => device.deviceType?.id === TavicorDesktopVirtualDeviceTypeId,
  ...more,
})
const needsTexts = { settingsGuardFlag: 'disableTextGeneration' } as const

/** The texts that a model writes for the person. */
export const textGeneration: SettingsSubject = {
  settings: [
    setting('disableTextGeneration', 'enable'),
    setting('genAIModelSelection', 'edit.modelSelection', {
      ...needsTexts,
      path: 'genAISettings.preferredModelName',
      tagKeys: ['family', 'size', 'download'].map(
        (name) => `common:textGeneration.edit.modelSelection.${name}`,
      ),
      // The models of another computer can't be seen from here.
      isFor: ({ id }) => id === useDeviceStore.getState().virtualDeviceId,
    }),
    setting('autoWarmModel', 'warm', needsTexts),
    setting('additionalTextGenerationPrompt', 'preferences', needsTexts),
  ],
  widgets: {
    disableTextGeneration: InvertedSwitchWidget,
    genAIModelSelection: ModelSelection,
    autoWarmModel: SwitchWidget,
    additionalTextGenerationPrompt: TextWidget,
  },
  subSections: { genAI: { labelKey: 'common:textGeneration.settings' } },
}
