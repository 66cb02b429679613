import { Icon, type IconName } from '../icons/index.ts'
import type { TooltipPlacement } from '../kit/index.ts'
import type { TinyVariant } from '../theme/tiny-variants.ts'
import { VisuallyHidden } from '../type/index.ts'
import { BoldTinyText, TinyText } from './tiny-row.ts'

/** What every member of the tiny family is told. */
export interface TinyProps {
  /** The label. */
  title: string
  value?: string | number | null
  /** Screen readers still read the label. */
  hideLabel?: boolean
  tooltip?: string
  tooltipPlacement?: TooltipPlacement
  icon?: IconName
  /** In pixels. */
  iconSize?: number
  variant?: TinyVariant
}

export const TinyIcon = ({ name, size }: { name?: IconName; size: number }) =>
  name && <Icon name={name} sizeInPx={size} weight="bold" />

export const TinyLabelText = ({ title, hideLabel }: Pick<TinyProps, 'title' | 'hideLabel'>) =>
  hideLabel ? <VisuallyHidden>{title}</VisuallyHidden> : <TinyText>{title}</TinyText>

export const TinyValueText = ({ value }: Pick<TinyProps, 'value'>) =>
  value !== undefined && value !== null && <BoldTinyText>{value}</BoldTinyText>

/** A label that nobody sees is still shown to the pointer. */
export const nativeTitle = ({ title, hideLabel, tooltip }: TinyProps) =>
  hideLabel && !tooltip ? title : undefined
