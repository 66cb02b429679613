import type { HTMLAttributes, Ref } from 'react'
import { Link, type To } from 'react-router'
import type { borderRadius as radii } from '#shared/theme'
import type { IconName } from '../icons/index.ts'
import { Tooltip } from '../kit/index.ts'
import { nativeTitle, TinyIcon, TinyLabelText, type TinyProps, TinyValueText } from './tiny-content.tsx'
import { TinyButtonRow } from './tiny-row.ts'

interface TinyButtonProps extends TinyProps, Omit<HTMLAttributes<HTMLElement>, 'title'> {
  ref?: Ref<HTMLElement>
  endIcon?: IconName
  borderRadius?: keyof typeof radii
  disabled?: boolean
  /** Makes it a hyperlink. */
  href?: string
  target?: string
  /** Makes it a link to one of the application's own pages. */
  to?: To
}

export const TinyButton = (props: TinyButtonProps) => {
  const {
    title,
    value,
    hideLabel,
    tooltip,
    tooltipPlacement,
    icon,
    endIcon,
    iconSize = 14,
    ...others
  } = props
  const { variant = 'diminished', borderRadius, href, to, ref, ...rest } = others
  const shared = {
    ...rest,
    $variant: variant,
    $borderRadius: borderRadius,
    title: nativeTitle(props),
    children: (
      <>
        <TinyIcon name={icon} size={iconSize} />
        <TinyLabelText title={title} hideLabel={hideLabel} />
        <TinyValueText value={value} />
        <TinyIcon name={endIcon} size={iconSize} />
      </>
    ),
  }
  return (
    <Tooltip text={tooltip} placement={tooltipPlacement}>
      {href !== undefined ? (
        <TinyButtonRow {...shared} as="a" ref={ref as Ref<HTMLAnchorElement>} href={href} />
      ) : to !== undefined ? (
        <TinyButtonRow {...shared} as={Link} ref={ref as Ref<HTMLAnchorElement>} to={to} />
      ) : (
        <TinyButtonRow {...shared} as="button" ref={ref as Ref<HTMLButtonElement>} type="button" />
      )}
    </Tooltip>
  )
}
