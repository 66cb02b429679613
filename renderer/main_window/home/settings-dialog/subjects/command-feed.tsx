import { SliderSettingsRow, SwitchSettingsRow } from '#renderer/design-system/settings'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { selectWidget } from '../widgets.tsx'

const setting = (id: string, texts: string, more: Partial<SettingDefinition> = {}): SettingDefinition => ({
  id,
  path: id,
  store: 'local',
  section: 'appearance',
  subSection: 'overlay',
  labelKey: `common:appSettings.${texts}`,
  tagKeys: ['common:appSettings.overlay.title'],
  ...more,
})
const needsFeed = { settingsGuardFlag: 'commandOverlayType' } as const

const CommandFeedSetting = ({ value, onChange, ...rest }: SettingWidgetProps) => (
  <SwitchSettingsRow
    {...rest}
    value={value === 'overlay'}
    onChange={(isOn) => onChange(isOn ? 'overlay' : 'hidden', true)}
  />
)

/** What is stored is how much of the feed is seen, and people choose how much they see through it. */
const percentOf = (value: number) => Math.round((1 - value) * 100)

const TransparencySetting = ({ value, ...rest }: SettingWidgetProps) => (
  <SliderSettingsRow
    {...rest}
    value={typeof value === 'number' ? value : 0.7}
    config={{
      min: 0,
      max: 80,
      step: 10,
      transformValue: percentOf,
      transformOutput: (percent) => (100 - percent) / 100,
    }}
  />
)

const positions = [
  'top-left',
  'top-center',
  'top-right',
  'left-center',
  'right-center',
  'bottom-left',
  'bottom-center',
  'bottom-right',
].map((value) => ({ value, labelKey: `common:appSettings.position.${value}` }))

/** The small window that tells what was understood. */
export const commandFeed: SettingsSubject = {
  settings: [
    setting('commandOverlayType', 'overlay.title', {
      descriptionKey: 'common:appSettings.overlay.description',
    }),
    setting('commandOverlayPosition', 'position.label', {
      descriptionKey: 'common:appSettings.position.description',
      ...needsFeed,
    }),
    setting('commandOverlayOpacity', 'transparent.title', {
      descriptionKey: 'common:appSettings.transparent.description',
      ...needsFeed,
    }),
  ],
  widgets: {
    commandOverlayType: CommandFeedSetting,
    commandOverlayPosition: selectWidget(positions),
    commandOverlayOpacity: TransparencySetting,
  },
  subSections: { overlay: { labelKey: 'common:appSettings.overlay.title' } },
}
