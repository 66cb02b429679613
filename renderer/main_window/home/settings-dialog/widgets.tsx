import { useEffect, useEffectEvent, useRef } from 'react'
import { begunAt, keepBegun } from '#renderer/begun'
import {
  SelectSettingsRow,
  SliderSettingsRow,
  SwitchSettingsRow,
  TextSettingsRow,
} from '#renderer/design-system/settings'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { SettingWidgetProps } from './registry.ts'

export const SwitchWidget = ({ value, ...rest }: SettingWidgetProps) => (
  <SwitchSettingsRow {...rest} value={Boolean(value)} />
)

/** For values that say what is off. */
export const InvertedSwitchWidget = ({ value, onChange, ...rest }: SettingWidgetProps) => (
  <SwitchSettingsRow {...rest} value={!value} onChange={(isOn, isFinal) => onChange(!isOn, isFinal)} />
)

/**
 * For a few sentences. They are saved once people leave the field, and kept until then, as long as nobody has saved others
 * meanwhile.
 */
export const TextWidget = ({ value, onChange, ...rest }: SettingWidgetProps) => {
  const { id, store } = rest.definition
  const place = `setting ${id}`
  const deviceId = useDeviceSettingsStore(({ draft }) => draft?.id)
  const about = store === 'device' ? deviceId : null
  const shown = typeof value === 'string' ? value : ''
  /** The text that stood there before somebody began to write; null while nobody does. */
  const before = useRef<string | null>(null)
  const goOn = useEffectEvent(() => {
    const begun = begunAt<string>(place, [about, shown])
    before.current = begun === null ? null : shown
    if (begun !== null) onChange(begun, false)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each device has a text of its own
  useEffect(() => {
    goOn()
    return () => keepBegun(place, null)
  }, [place, about])
  return (
    <TextSettingsRow
      {...rest}
      value={shown}
      onChange={(text, isFinal) => {
        before.current ??= shown
        keepBegun(place, isFinal ? null : text, { about: [about, before.current] })
        if (isFinal) before.current = null
        onChange(text, isFinal)
      }}
      config={{ multiline: true, minRows: 2 }}
    />
  )
}

/** For a list, with an entry on each line. */
export const LinesWidget = ({ value, onChange, ...rest }: SettingWidgetProps) => (
  <TextWidget
    {...rest}
    value={Array.isArray(value) ? value.join('\n') : ''}
    onChange={(text, isFinal) => {
      const lines = String(text).split('\n')
      // Whoever still writes may be about to begin the next line.
      onChange(isFinal ? lines.map((line) => line.trim()).filter(Boolean) : lines, isFinal)
    }}
  />
)

/** A choice out of a few. A value that is none of them shows as the first. */
export const selectWidget =
  (options: readonly { value: string; labelKey: string }[]) =>
  ({ value, ...rest }: SettingWidgetProps) => {
    const chosen = options.find((option) => option.value === value) ?? options[0]
    return <SelectSettingsRow {...rest} value={chosen?.value} options={options} />
  }

/** Sizes of letters and buttons, in pixels. */
export const sizeWidget =
  (max: number) =>
  ({ value, ...rest }: SettingWidgetProps) => (
    <SliderSettingsRow
      {...rest}
      value={typeof value === 'number' ? value : 16}
      config={{ min: 12, max, step: 2, formatLabel: (size) => `${size}px` }}
    />
  )
