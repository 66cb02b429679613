import type { HTMLAttributes, ReactNode } from 'react'
import { Tooltip } from '../kit/index.ts'
import { nativeTitle, TinyIcon, TinyLabelText, type TinyProps, TinyValueText } from './tiny-content.tsx'
import { TinyRow } from './tiny-row.ts'

type ChipProps = TinyProps & Omit<HTMLAttributes<HTMLElement>, 'title'>

const Chip = ({ children, ...props }: ChipProps & { children: ReactNode }) => {
  const {
    title: _,
    value,
    hideLabel,
    tooltip,
    tooltipPlacement,
    icon,
    iconSize = 14,
    variant,
    ...rest
  } = props
  return (
    <Tooltip text={tooltip} placement={tooltipPlacement}>
      <TinyRow
        // What only the tooltip says must be reached without a pointer too.
        tabIndex={tooltip ? 0 : undefined}
        {...rest}
        $variant={variant ?? 'diminished'}
        title={nativeTitle(props)}
      >
        <TinyIcon name={icon} size={iconSize} />
        {children}
      </TinyRow>
    </Tooltip>
  )
}

/** A named fact: "Next run" and its date. */
export const TinyValue = (props: ChipProps) => (
  <Chip {...props}>
    <TinyLabelText {...props} />
    <TinyValueText value={props.value} />
  </Chip>
)

/** A status or a tag. */
export const TinyLabel = (props: ChipProps) => (
  <Chip {...props}>
    <TinyValueText value={props.value} />
    <TinyLabelText {...props} />
  </Chip>
)

/** A count and what is counted. */
export const TinyMetric = (props: ChipProps & { value: string | number }) => <TinyLabel {...props} />
