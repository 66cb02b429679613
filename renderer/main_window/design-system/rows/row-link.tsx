import type { HTMLAttributes } from 'react'
import { isWebAddress } from '#shared/lib'
import { ButtonRow, LinkRow } from './row-pieces.ts'

export interface RowLinkProps extends Omit<HTMLAttributes<HTMLElement>, 'title'> {
  /** Makes the row a link. */
  href?: string
  disabled?: boolean
}

/** The part of a row that is pressed: a link where it has an address, else a button. */
export const RowLink = ({ href, disabled = false, ...rest }: RowLinkProps) => {
  if (href === undefined) return <ButtonRow {...rest} disabled={disabled} />
  // Without an address there is nowhere to go, by pointer, key or screen reader.
  if (disabled) return <LinkRow {...rest} role="link" aria-disabled="true" />
  // A web page would take the place of the whole interface, without a way back.
  return <LinkRow {...rest} href={href} {...(isWebAddress(href) && { target: '_blank' })} />
}
