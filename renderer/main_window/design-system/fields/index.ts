/** What forms are made of: texts, switches, sliders and large choices. Selects are in `kit/`. */
export { ChoicesField } from './choices-field.tsx'
export * from './field-layouts.ts'
export { RadioCardGroup, /** @public */ type RadioCardOption } from './radio-card-group.tsx'
export { SensitivitySlider, Slider, type SliderMark } from './slider.tsx'
export { StyledTextField, type TextFieldProps } from './styled-text-field.tsx'
export { Checkbox, Switch } from './switch.tsx'
export { DescriptionField, DuplicableTextField, WarningTextField } from './text-fields.tsx'
