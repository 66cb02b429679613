import { SelectSettingsRow, SliderSettingsRow, SwitchSettingsRow } from '#renderer/design-system/settings'
import type { SettingWidgetProps } from './registry.ts'

export const SwitchWidget = ({ value, ...rest }: SettingWidgetProps) => (
  <SwitchSettingsRow {...rest} value={Boolean(value)} />
)

/** A choice out of a few. A value that is none of them shows as the first. */
export const selectWidget =
  (options: readonly { value: string; labelKey: string }[]) =>
  ({ value, ...rest }: SettingWidgetProps) => {
    const chosen = options.find((option) => option.value === value) ?? options[0]
    return <SelectSettingsRow {...rest} value={chosen?.value} options={options} />
  }

/** Sizes of letters and buttons, in pixels. */
export const SizeWidget = ({ value, ...rest }: SettingWidgetProps) => (
  <SliderSettingsRow
    {...rest}
    value={typeof value === 'number' ? value : 16}
    config={{ min: 12, max: 20, step: 2, formatLabel: (size) => `${size}px` }}
  />
)
