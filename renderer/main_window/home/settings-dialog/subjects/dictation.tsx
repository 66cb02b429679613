import { SliderSettingsRow } from '#renderer/design-system/settings'
import { i18n } from '#shared/localization'
import {
  defaultHoldToDictateSettings,
  HOLD_TO_DICTATE_MAX_MS,
  HOLD_TO_DICTATE_MIN_MS,
} from '#shared/settings'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { SwitchWidget } from '../widgets.tsx'
import { HoldToDictateKeysSetting } from './hold-to-dictate-keys-setting.tsx'

const setting = (
  id: string,
  path: string,
  labelKey: string,
  more: Partial<SettingDefinition> = {},
): SettingDefinition => ({
  id,
  section: 'device',
  subSection: 'dictation',
  store: 'local',
  path: `holdToDictate.${path}`,
  labelKey,
  tagKeys: ['common:dictation.hold.enabled.option'],
  ...more,
})
const needsHold = { settingsGuardFlag: 'holdToDictateDisabled' } as const

const inSeconds = (ms: number): string =>
  (ms / 1000).toLocaleString(i18n.language, { style: 'unit', unit: 'second', minimumFractionDigits: 1 })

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
    setting('holdToDictateEnabled', 'enabled', 'common:dictation.hold.enabled.option', {
      descriptionKey: 'common:dictation.hold.enabled.description',
    }),
    setting('holdToDictateKeys', 'keys', 'common:dictation.hold.keys.title', {
      descriptionKey: 'common:dictation.hold.keys.description',
      ...needsHold,
    }),
    setting('holdToDictateDuration', 'holdMs', 'common:dictation.hold.duration.title', {
      descriptionKey: 'common:dictation.hold.duration.description',
      ...needsHold,
    }),
  ],
  widgets: {
    // It is on for whoever never chose.
    holdToDictateEnabled: ({ value, ...rest }) => <SwitchWidget {...rest} value={value !== false} />,
    holdToDictateKeys: HoldToDictateKeysSetting,
    holdToDictateDuration: HoldTime,
  },
  subSections: {
    dictation: {
      labelKey: 'common:dictation.settings.title',
      descriptionKey: 'common:dictation.settings.description',
    },
  },
}
