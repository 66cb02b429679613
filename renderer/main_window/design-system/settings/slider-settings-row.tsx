import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Slider, type SliderMark } from '../fields/index.ts'
import { type SettingControl, titleIdOf } from './definition-settings-row.tsx'
import { SettingsRow } from './settings-row.tsx'

const ShortSlider = styled(Slider)`
  width: var(--settings-control-width, 150px);
`

interface SliderSettingsRowProps extends SettingControl<number> {
  config?: {
    min?: number
    max?: number
    step?: number
    marks?: readonly SliderMark[]
    hideMarks?: boolean
    /** From the stored value to the slider's position, and back. */
    transformValue?(value: number): number
    transformOutput?(position: number): number
    formatLabel?(position: number): string
  }
  size?: ComponentProps<typeof Slider>['size']
}

export const SliderSettingsRow = ({
  definition,
  value,
  onChange,
  config = {},
  size,
}: SliderSettingsRowProps) => {
  const { t } = useTranslation()
  const { min = 0, max, step, marks, hideMarks = false, formatLabel } = config
  const { transformValue = (value) => value, transformOutput = (position) => position } = config
  const position = value === undefined || value === null ? min : transformValue(value)
  const label = formatLabel ? formatLabel(Math.round(position)) : `${position}%`
  const { labelKey, descriptionKey } = definition
  return (
    <SettingsRow
      title={`${t(labelKey)}: `}
      titleId={titleIdOf(definition)}
      titleSubtext={label}
      description={descriptionKey && t(descriptionKey)}
    >
      <ShortSlider
        aria-labelledby={titleIdOf(definition)}
        aria-valuetext={label}
        value={position}
        min={min}
        max={max}
        step={step}
        marks={marks ?? !hideMarks}
        size={size}
        onChange={(position) => onChange(transformOutput(position), false)}
        onChangeCommitted={(position) => onChange(transformOutput(position), true)}
      />
    </SettingsRow>
  )
}
