import type { ComponentType } from 'react'
import { useTranslation } from 'react-i18next'
import { SliderSettingsRow } from '#renderer/design-system/settings'
import type { ExpressionSettings } from '#shared/devices'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'

const bands = [
  [80, 'verySensitive'],
  [60, 'high'],
  [40, 'medium'],
  [20, 'low'],
] as const

/** What a sensitivity in percent means. */
export const sensitivityBandKey = (percent: number): string =>
  `common:sensitivityValues.${bands.find(([least]) => percent >= least)?.[1] ?? 'notSensitive'}`

const USUAL = 50

const CameraSensitivitySetting = ({ definition, value, onChange }: SettingWidgetProps) => {
  const { t } = useTranslation()
  return (
    <SliderSettingsRow
      // The group says once what all of its rows are about.
      definition={{ ...definition, descriptionKey: undefined }}
      value={typeof value === 'number' ? value : USUAL}
      onChange={onChange}
      config={{
        min: 0,
        max: 100,
        hideMarks: true,
        formatLabel: (percent) => `${percent}% ${t(sensitivityBandKey(percent))}`,
      }}
    />
  )
}

type Sensitivity = readonly [id: string, field: keyof ExpressionSettings, labelKey: string]

/** By group. Each is called by what it makes easier, whatever name it is kept under. */
const sensitivities: Readonly<Record<string, readonly Sensitivity[]>> = {
  headTilt: [
    ['headTiltUp', 'headTiltUp', 'head.tilt.forward'],
    ['headTiltDown', 'headTiltDown', 'head.tilt.back'],
    ['headTiltLeft', 'headTiltLeft', 'head.tilt.left'],
    ['headTiltRight', 'headTiltRight', 'head.tilt.right'],
  ],
  headTurn: [
    ['headTurnLeft', 'headTurnLeft', 'head.turn.left'],
    ['headTurnRight', 'headTurnRight', 'head.turn.right'],
  ],
  headLean: [
    ['headLeanLeft', 'leanLeft', 'head.lean.left'],
    ['headLeanRight', 'leanRight', 'head.lean.right'],
    ['headLeanBack', 'leanBack', 'head.lean.back'],
    ['headLeanForward', 'leanForward', 'head.lean.forward'],
  ],
  headDuck: [
    ['headDuckDown', 'moveDown', 'head.lean.down'],
    ['headDuckUp', 'moveUp', 'head.lean.up'],
  ],
  faceExpressions: [
    ['eyebrowRaise', 'eyebrowRaise', 'expression.eyebrows'],
    ['mouthOpen', 'mouthOpen', 'expression.openMouth'],
    ['mouthClose', 'mouthClose', 'expression.closeMouth'],
    ['mouthSmile', 'smiling', 'expression.startSmiling'],
  ],
}

const group = (name: string) => ({
  labelKey: `common:camera.edit.${name}.title`,
  descriptionKey: `common:camera.edit.${name}.description`,
  settingsGuardFlag: 'enableCameraControls' as const,
})

const settings = Object.entries(sensitivities).flatMap(([subSection, entries]) =>
  entries.map(
    ([id, field, label]): SettingDefinition => ({
      id,
      section: 'camera',
      subSection,
      store: 'device',
      path: `expressionSettings.${field}`,
      labelKey: `common:${label}.title`,
    }),
  ),
)

/** The widget of each of them. */
const sensitivitySettingsMap: Readonly<Record<string, ComponentType<SettingWidgetProps>>> =
  Object.fromEntries(settings.map(({ id }) => [id, CameraSensitivitySetting]))

/** How much somebody has to move their head or face until it counts. */
export const cameraSensitivity: SettingsSubject = {
  settings,
  widgets: sensitivitySettingsMap,
  subSections: {
    headTilt: group('head.tilt'),
    headTurn: group('head.turn'),
    headLean: group('head.lean'),
    headDuck: group('head.duck'),
    faceExpressions: group('face'),
  },
}
