import { SelectSettingsRow, SliderSettingsRow, SwitchSettingsRow } from '#renderer/design-system/settings'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { ExpressionSettings } from '#shared/devices'
import {
  applyMouseMovementSettings,
  FallbackAccelerationMultiplier,
  FallbackMaximumSpeed,
  getDefaultMouseSpeed,
  getMouseMovementSettings,
  getMouseMovementType,
  type MouseMovementType,
  moveAcross,
  moveUpAndDown,
} from '#shared/face'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { SwitchWidget, selectWidget } from '../widgets.tsx'

const text = (name: string) => `common:camera.edit.mouse.${name}`
const useExpressionSettings = (): Partial<ExpressionSettings> =>
  useDeviceSettingsStore((state) => state.draft?.expressionSettings) ?? {}

const modes = {
  Off: 'off',
  SteadyGlide: 'steadyGlide',
  SpeedBoost: 'speedBoost',
  DynamicGlide: 'dynamicGlide',
}
const modeOptions = Object.entries(modes).map(([value, name]) => ({ value, labelKey: text(`${name}.title`) }))

/** Says under the choice what it means. */
const MouseMoveMode = ({ definition, value, onChange }: SettingWidgetProps) => {
  const mode = Object.hasOwn(modes, String(value)) ? (value as keyof typeof modes) : 'Off'
  return (
    <SelectSettingsRow
      definition={{ ...definition, descriptionKey: text(`${modes[mode]}.description`) }}
      value={mode}
      options={modeOptions}
      onChange={(chosen, isFinal) => {
        // A speed that suits one mode is far too fast in another.
        onChange(getDefaultMouseSpeed(chosen), false, 'expressionSettings.mouseMoveSpeed')
        onChange(chosen, isFinal)
      }}
    />
  )
}

const types: readonly MouseMovementType[] = ['tilt', 'turn', 'lean']
const typeOptions = types.map((value) => ({ value, labelKey: text(`input.${value}`) }))

const HeadMovementTypeSetting = ({ definition, onChange }: SettingWidgetProps) => {
  const settings = useExpressionSettings()
  return (
    <SelectSettingsRow
      definition={definition}
      value={getMouseMovementType(settings)}
      options={typeOptions}
      onChange={(type) => onChange(applyMouseMovementSettings(settings, type), false)}
    />
  )
}

const HeadMouseInvertSetting = ({ definition, onChange }: SettingWidgetProps) => {
  const settings = useExpressionSettings()
  const type = getMouseMovementType(settings)
  const { isXInverted, isYInverted } = getMouseMovementSettings(settings)
  return (
    <>
      <SwitchSettingsRow
        definition={definition}
        value={isXInverted}
        onChange={(isOn) => onChange({ ...settings, ...moveAcross(type, isOn) }, false)}
      />
      <SwitchSettingsRow
        definition={{ id: `${definition.id}-y`, labelKey: text('invert.y') }}
        value={isYInverted}
        onChange={(isOn) => onChange({ ...settings, ...moveUpAndDown(type, isOn) }, false)}
      />
    </>
  )
}

/** In percent of what suits the mode, since each counts its speed in another way. */
const MouseSpeed = ({ value, ...rest }: SettingWidgetProps) => {
  const usual = getDefaultMouseSpeed(useExpressionSettings().mouseMoveMode)
  return (
    <SliderSettingsRow
      {...rest}
      value={typeof value === 'number' ? value : usual}
      config={{
        min: 25,
        max: 400,
        step: 25,
        hideMarks: true,
        transformValue: (speed) => (100 * speed) / usual,
        transformOutput: (percent) => (usual * percent) / 100,
      }}
    />
  )
}

const numberWidget =
  (usual: number, unit: string, range: { min: number; max: number; step: number }) =>
  ({ value, ...rest }: SettingWidgetProps) => (
    <SliderSettingsRow
      {...rest}
      value={typeof value === 'number' ? value : usual}
      config={{ ...range, hideMarks: true, formatLabel: (position) => `${position} ${unit}` }}
    />
  )

const setting = (id: string, labelKey: string, more: Partial<SettingDefinition> = {}): SettingDefinition => ({
  id,
  section: 'camera',
  subSection: 'mouse',
  store: 'device',
  path: `expressionSettings.${id}`,
  labelKey: text(labelKey),
  settingsGuardFlag: 'mouseMoveMode',
  ...more,
})

/** How somebody moves the pointer with their head. */
export const headMouse: SettingsSubject = {
  settings: [
    setting('mouseMoveMode', 'mode', { settingsGuardFlag: undefined }),
    setting('headMovementType', 'input.title', { path: 'expressionSettings' }),
    setting('mouseMoveSpeed', 'speed.title'),
    setting('mouseMoveMaximumSpeed', 'maximumSpeed.title', {
      descriptionKey: text('maximumSpeed.description'),
      settingsGuardFlag: 'mouseSpeedBoostOrDynamic',
    }),
    setting('mouseMoveAccelerationCurve', 'accelerationCurve.title', {
      settingsGuardFlag: 'mouseSpeedBoost',
    }),
    setting('mouseMoveAccelerationRate', 'accelerationRate.title', {
      descriptionKey: text('accelerationRate.description'),
      settingsGuardFlag: 'mouseSpeedBoost',
    }),
    setting('isMouseMoveLinear', 'linear.title', { descriptionKey: text('linear.description') }),
    setting('headMouseInvert', 'invert.x', {
      path: 'expressionSettings',
      tagKeys: [text('invert.y')],
    }),
  ],
  widgets: {
    mouseMoveMode: MouseMoveMode,
    headMovementType: HeadMovementTypeSetting,
    mouseMoveSpeed: MouseSpeed,
    mouseMoveMaximumSpeed: numberWidget(FallbackMaximumSpeed, 'px/s', { min: 200, max: 2000, step: 100 }),
    mouseMoveAccelerationCurve: selectWidget(
      ['Linear', 'Exponential', 'SubLinear'].map((value) => ({
        value,
        labelKey: text(`accelerationCurve.${value.toLowerCase()}`),
      })),
    ),
    mouseMoveAccelerationRate: numberWidget(FallbackAccelerationMultiplier, 'ms', {
      min: 200,
      max: 3000,
      step: 100,
    }),
    isMouseMoveLinear: SwitchWidget,
    headMouseInvert: HeadMouseInvertSetting,
  },
  subSections: {
    mouse: {
      labelKey: text('title'),
      descriptionKey: text('description'),
      settingsGuardFlag: 'enableCameraControls',
      tourTargetId: 'head-mouse-settings',
    },
  },
}
