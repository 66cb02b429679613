import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { Icon, type IconName } from '../icons/index.ts'
import type { TinyVariant } from '../theme/tiny-variants.ts'
import { TinyButton, TinyIconButton, TinyLabel } from '../tiny/index.ts'
import { ActionListRow, MixinRowTruncate, RowActions } from './action-list-kit.ts'
import { quietText, rowDivider, type TranslucentLook } from './translucent.ts'

const Row = styled(ActionListRow).attrs({ role: 'listitem' })<TranslucentLook>`
  position: relative;
  min-height: 2.5rem;
  padding-block: 0.375rem;
  ${rowDivider}

  /* Above the row's button, which reaches over all of it. */
  & > :not([data-row-label]) {
    position: relative;
    z-index: 1;
  }

  &:has([data-row-button]:focus-visible) {
    outline: 2px solid ${({ theme, $translucent }) => ($translucent ? 'currentcolor' : theme.color.accent)};
    outline-offset: -2px;
  }
`

const LabelBlock = styled.div`
  display: flex;
  flex: 1;
  align-items: center;
  gap: 0.5rem;
  min-width: 0;
`

const RowButton = styled(LabelBlock).attrs({ as: 'button' })`
  padding: 0;
  border: 0;
  background: none;
  color: inherit;
  font: inherit;
  text-align: start;
  cursor: pointer;

  &::after {
    position: absolute;
    inset: 0;
    content: '';
  }

  &&:focus {
    outline: none;
  }

  &:disabled {
    cursor: default;
  }
`

const Texts = styled.span`
  display: flex;
  flex: 1;
  flex-direction: column;
  min-width: 0;
`

const Label = styled.span<TranslucentLook & { $monospace: boolean }>`
  color: ${({ theme, $translucent }) => ($translucent ? 'inherit' : theme.color.text)};
  font-size: 0.8125rem;
  line-height: 1.5;
  ${({ $monospace }) => $monospace && "font-family: 'Courier New', Courier, monospace;"}
  ${MixinRowTruncate}

  ${RowButton}:hover:enabled & {
    text-decoration: underline;
    text-underline-offset: 0.15rem;
  }
`

const QuietIcon = styled(Icon)<TranslucentLook>`
  ${quietText}
`

export interface ActionListAction {
  icon: IconName
  /** Also tells the row's actions apart. */
  label: string
  showLabel?: boolean
  showTooltip?: boolean
  variant?: TinyVariant
  disabled?: boolean
  onClick(): void
}

export interface ActionListItem {
  id: string
  label: string
  /** Shown to the pointer anywhere on the row. */
  title?: string
  icon?: IconName
  endIcon?: IconName
  /** Stands below the label. */
  prefixTag?: ReactNode
  identifier?: string
  identifierVariant?: TinyVariant
  actions?: readonly ActionListAction[]
  /** Makes the whole row a button. */
  onClick?(): void
  disabled?: boolean
}

const Action = ({ icon, label, showLabel, showTooltip, ...rest }: ActionListAction) => {
  const tooltip = showTooltip ? label : undefined
  return showLabel ? (
    <TinyButton {...rest} icon={icon} title={label} tooltip={tooltip} />
  ) : (
    <TinyIconButton {...rest} icon={icon} label={label} tooltip={tooltip} />
  )
}

interface ActionListItemRowProps extends TranslucentLook {
  item: ActionListItem
  $monospace: boolean
  checkbox: ReactNode
}

export const ActionListItemRow = ({ item, checkbox, $monospace, $translucent }: ActionListItemRowProps) => {
  const { disabled, onClick, identifier, identifierVariant = 'diminished', actions = [] } = item
  const content = (
    <>
      {item.icon && <QuietIcon name={item.icon} $translucent={$translucent} />}
      <Texts>
        <Label $translucent={$translucent} $monospace={$monospace}>
          {item.label}
        </Label>
        {item.prefixTag}
      </Texts>
      {item.endIcon && <QuietIcon name={item.endIcon} $translucent={$translucent} />}
    </>
  )
  return (
    <Row title={item.title} $translucent={$translucent}>
      {checkbox}
      {onClick ? (
        <RowButton data-row-label data-row-button type="button" disabled={disabled} onClick={onClick}>
          {content}
        </RowButton>
      ) : (
        <LabelBlock data-row-label>{content}</LabelBlock>
      )}
      {identifier && <TinyLabel title={identifier} variant={identifierVariant} />}
      {actions.length > 0 && (
        <RowActions>
          {actions.map((action) => (
            <Action key={action.label} {...action} disabled={disabled || action.disabled} />
          ))}
        </RowActions>
      )}
    </Row>
  )
}
