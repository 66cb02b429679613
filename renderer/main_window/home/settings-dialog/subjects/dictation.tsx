import { SliderSettingsRow } from '#renderer/design-system/settings'
import { i18n } from '#shared/localization'
import {
  defaultHoldToDictateSettings,
  HOLD_TO_DICTATE_MAX_MS,
  HOLD_TO_DICTATE_MIN_MS,
} from '#shared/settings'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { SwitchWidget, TextWidget } from '../widgets.tsx'
import { HoldToDictateKeysSetting } from './hold-to-dictate-keys-setting.tsx'

/** All of them are about this computer, where dictations are typed. */
const setting = (
  id: string,
  path: string,
  labelKey: string,
  descriptionKey: string,
  more: Partial<SettingDefinition> = {},
): SettingDefinition => ({
  id,
  section: 'device',
  subSection: 'dictation',
  store: 'local',
  path,
  labelKey,
  descriptionKey,
  ...more,
})
const needsHold: Partial<SettingDefinition> = {
  settingsGuardFlag: 'holdToDictateDisabled',
  tagKeys: ['common:dictation.hold.enabled.option'],
}

const inSeconds = (ms: number): string =>
  (ms / 1000).toLocaleString(i18n.language, {
    style: 'unit',
    unit: 'second',
    unitDisplay: 'narrow',
    minimumFractionDigits: 1,
  })

const HoldTime = ({ value, ...rest }: SettingWidgetProps) => (
  <SliderSettingsRow
    {...rest}
    value={typeof value === 'number' ? value : defaultHoldToDictateSettings.holdMs}
    config={{
      min: HOLD_TO_DICTATE_MIN_MS,
      max: HOLD_TO_DICTATE_MAX_MS,
      step: 100,
      hideMarks: true,
      formatLabel: inSeconds,
    }}
  />
)

/** Dictation into any program. */
export const dictation: SettingsSubject = {
  settings: [
    setting(
      'holdToDictateEnabled',
      'holdToDictate.enabled',
      'common:dictation.hold.enabled.option',
      'common:dictation.hold.enabled.description',
    ),
    setting(
      'holdToDictateKeys',
      'holdToDictate.keys',
      'common:dictation.hold.keys.title',
      'common:dictation.hold.keys.description',
      needsHold,
    ),
    setting(
      'holdToDictateDuration',
      'holdToDictate.holdMs',
      'common:dictation.hold.duration.title',
      'common:dictation.hold.duration.description',
      needsHold,
    ),
    setting(
      'dictationAiRewrite',
      'dictationAiRewrite',
      'common:dictation.aiRewrite.option',
      'common:dictation.aiRewrite.description',
      { settingsGuardFlag: 'disableTextGeneration' },
    ),
    setting(
      'dictationVocabulary',
      'dictationVocabulary',
      'common:dictation.vocabulary.title',
      'common:dictation.vocabulary.description',
    ),
  ],
  widgets: {
    // It is on for whoever never chose.
    holdToDictateEnabled: ({ value, ...rest }) => <SwitchWidget {...rest} value={value !== false} />,
    holdToDictateKeys: HoldToDictateKeysSetting,
    holdToDictateDuration: HoldTime,
    dictationAiRewrite: SwitchWidget,
    dictationVocabulary: TextWidget,
  },
  subSections: {
    dictation: {
      labelKey: 'common:dictation.settings.title',
      descriptionKey: 'common:dictation.settings.description',
    },
  },
}
