import { useState } from 'react'
import { css, styled } from 'styled-components'
import { MixinFocusVisible } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'
import { BodyXSmall } from '../type/index.ts'
import { type ActionListItem, ActionListItemRow } from './action-list-item.tsx'
import { ActionListCard, RowCheckbox } from './action-list-kit.ts'
import { RowGroups } from './row-groups.ts'
import { quietLine, quietText, rowDivider, type TranslucentLook } from './translucent.ts'

/** Of a row with one line, in rem. */
const ROW_HEIGHT = 2.5

const Card = styled(ActionListCard)<TranslucentLook>`
  ${({ $translucent }) =>
    $translucent &&
    css`
      border-color: transparent;
      background: rgba(255, 255, 255, 0.16);
      color: inherit;
    `}
`

/** Not a list element: its entries stand in groups. */
const Rows = styled.div.attrs({ role: 'list' })``

/** Drawn only near the visible area, so that a thousand rows scroll as lightly as a few. */
const Group = styled.div<TranslucentLook>`
  content-visibility: auto;
  ${rowDivider}
`

const EmptyText = styled(BodyXSmall)<TranslucentLook>`
  padding: 0.75rem;
  font-style: italic;
  ${quietText}
`

const AddButton = styled.button<TranslucentLook>`
  display: flex;
  align-items: center;
  justify-content: center;
  gap: 0.375rem;
  width: 100%;
  min-height: 2.5rem;
  padding: 0.375rem 0.75rem;
  border: 0;
  background: none;
  color: ${({ theme, $translucent }) => ($translucent ? 'inherit' : theme.color.link)};
  font: inherit;
  font-size: 0.8125rem;
  font-weight: 500;
  cursor: pointer;
  ${MixinFocusVisible}

  /* The card would cut a ring off that is drawn around it. */
  &&:focus-visible {
    outline-offset: -4px !important;
  }

  &:not(:first-child) {
    border-top: 1px dashed ${({ theme, $translucent }) => ($translucent ? quietLine : theme.color.border)};
  }

  &:hover:enabled {
    background: ${({ theme, $translucent }) =>
      $translucent ? 'rgba(255, 255, 255, 0.12)' : theme.color.cardHover};
  }

  &:disabled {
    opacity: 0.45;
    cursor: default;
  }
`

interface ActionListProps {
  items: readonly ActionListItem[]
  /** What the list is called by screen readers. */
  label?: string
  emptyText?: string
  /** Together with `onSelectionChange` it gives every row a checkbox. */
  selectedIds?: readonly string[]
  onSelectionChange?(selectedIds: string[]): void
  /** Together with `onAdd` it gives the list a button below its rows. */
  addLabel?: string
  onAdd?(): void
  addDisabled?: boolean
  monospaceLabels?: boolean
  variant?: 'card' | 'translucent'
}

/** A short list of things with a few actions each. The caller keeps what is selected. */
export const ActionList = ({
  items,
  label,
  emptyText,
  selectedIds,
  onSelectionChange,
  addLabel,
  onAdd,
  addDisabled = false,
  monospaceLabels = false,
  variant = 'card',
}: ActionListProps) => {
  const $translucent = variant === 'translucent'
  const [groups] = useState(() => new RowGroups())

  const checkbox = ({ id, label, disabled }: ActionListItem) => {
    if (!selectedIds || !onSelectionChange) return null
    const isSelected = selectedIds.includes(id)
    const toggled = isSelected ? selectedIds.filter((other) => other !== id) : [...selectedIds, id]
    return (
      <RowCheckbox
        checked={isSelected}
        disabled={disabled}
        aria-label={label}
        onChange={() => onSelectionChange(toggled)}
      />
    )
  }

  return (
    <Card $translucent={$translucent}>
      {items.length === 0 && emptyText && <EmptyText $translucent={$translucent}>{emptyText}</EmptyText>}
      {items.length > 0 && (
        <Rows aria-label={label}>
          {groups.arrange(items).map(({ key, rows }) => (
            <Group
              key={key}
              role="presentation"
              $translucent={$translucent}
              style={{ containIntrinsicHeight: `auto ${rows.length * ROW_HEIGHT}rem` }}
            >
              {rows.map((item) => (
                <ActionListItemRow
                  key={item.id}
                  item={item}
                  checkbox={checkbox(item)}
                  $monospace={monospaceLabels}
                  $translucent={$translucent}
                />
              ))}
            </Group>
          ))}
        </Rows>
      )}
      {addLabel && onAdd && (
        <AddButton type="button" disabled={addDisabled} onClick={onAdd} $translucent={$translucent}>
          <Icon name="plusSimple" weight="bold" />
          {addLabel}
        </AddButton>
      )}
    </Card>
  )
}
