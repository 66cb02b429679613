import type { IconName } from '../icons/index.ts'

export interface Option<Value extends string> {
  value: Value
  label: string
  /** A sentence about it. */
  description?: string
  icon?: IconName
}

export interface OptionsProps<Value extends string, Shown = Option<Value>> {
  /** The chosen option, for those who don't see it. */
  label: string
  options: readonly Shown[]
  value: Value
  disabled?: boolean
  onChange(value: Value): void
}
