import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { createUUID } from '#shared/lib'
import { Button } from '../buttons/index.ts'
import { Icon } from '../icons/index.ts'
import { Menu, MenuItem, MenuPopover } from '../kit/index.ts'
import { MixinTruncate, TextSize90, VisuallyHidden } from '../type/index.ts'

export const SplitButtonGroup = styled.div`
  position: relative;
  display: flex;
  width: 100%;
  min-width: 0;
  margin-top: 0.5rem;
  color: ${({ theme }) => theme.button.secondary.text};
`

export const SplitPrimaryButton = styled(Button).attrs({ $color: 'secondary' })`
  flex: 1;
  width: 100%;
  min-width: 0;
  ${TextSize90}
  text-transform: none;

  &:hover {
    border-color: ${({ theme }) => theme.button.accent.hoverBackground};
    background: ${({ theme }) => theme.button.accent.hoverBackground};
    color: ${({ theme }) => theme.button.accent.hoverText};
  }

  &:not(:last-child) {
    border-start-end-radius: 0;
    border-end-end-radius: 0;
  }
`

export const SplitSecondaryButton = styled(Button).attrs({ $color: 'secondary', $size: 'small' })`
  width: fit-content;
  margin-inline-start: -1px;
  border-start-start-radius: 0;
  border-end-start-radius: 0;
`

export const SplitTruncatedLabel = styled.span`
  ${MixinTruncate}
`

interface SplitButtonProps<Option> {
  options: readonly Option[]
  /** Needed where an option isn't a text itself. */
  renderOptionLabel?(option: Option): ReactNode
  onSelect(option: Option, index: number): void
  /** When given, the selection belongs to the caller. */
  selectedIndex?: number
  initialSelectedIndex?: number
  /** Stands on the button in place of the selected option. */
  buttonLabel?: ReactNode
  groupLabel?: string
  onOpen?(): void
  /** Where the menu stands in the page; in the group itself when absent, which may cut it off. */
  menuContainer?: Element
  className?: string
}

/** A button that opens a menu of choices and shows the one that was made. */
const SplitButton = <Option,>({
  options,
  renderOptionLabel = (option) => option as ReactNode,
  onSelect,
  initialSelectedIndex = 0,
  buttonLabel,
  groupLabel,
  onOpen,
  menuContainer,
  className,
  ...props
}: SplitButtonProps<Option>) => {
  const { t } = useTranslation()
  const [ownIndex, setOwnIndex] = useState(initialSelectedIndex)
  const [isOpen, setIsOpen] = useState(false)
  const [menuId] = useState(() => `${createUUID()}split-button-menu`)
  const group = useRef<HTMLDivElement>(null)
  const selectedIndex = props.selectedIndex ?? ownIndex
  const selected = options[selectedIndex]

  // A press on the group toggles, and one on the menu chooses, wherever that stands. One anywhere else closes.
  useEffect(() => {
    if (!isOpen) return
    const closeFromOutside = ({ target }: PointerEvent) => {
      const own = [group.current, document.getElementById(menuId)]
      if (!own.some((element) => element?.contains(target as Node))) setIsOpen(false)
    }
    document.addEventListener('pointerdown', closeFromOutside, true)
    return () => document.removeEventListener('pointerdown', closeFromOutside, true)
  }, [isOpen, menuId])

  const toggle = () => {
    if (!isOpen) onOpen?.()
    setIsOpen(!isOpen)
  }
  const choose = (index: number) => {
    const option = options[index]
    if (option === undefined) return
    setOwnIndex(index)
    setIsOpen(false)
    onSelect(option, index)
  }
  const trigger = {
    onClick: toggle,
    'aria-haspopup': 'menu',
    'aria-expanded': isOpen,
    'aria-controls': isOpen ? menuId : undefined,
  } as const

  return (
    <SplitButtonGroup ref={group} role="group" aria-label={groupLabel} className={className}>
      <SplitPrimaryButton {...trigger} className="split-button-primary">
        <SplitTruncatedLabel>
          {buttonLabel ?? (selected !== undefined && renderOptionLabel(selected))}
        </SplitTruncatedLabel>
      </SplitPrimaryButton>
      {options.length > 1 && (
        <SplitSecondaryButton {...trigger} className="split-button-secondary">
          <Icon name="expandArrow" size={14} />
          <VisuallyHidden>{t('common:expandMenu')}</VisuallyHidden>
        </SplitSecondaryButton>
      )}
      <MenuPopover
        triggerRef={group}
        isOpen={isOpen}
        onOpenChange={setIsOpen}
        isNonModal
        shouldCloseOnInteractOutside={(element) => !group.current?.contains(element)}
        // A window's own layers stay above it.
        UNSTABLE_portalContainer={menuContainer ?? group.current ?? undefined}
        containerPadding={0}
        placement="bottom start"
        offset={4}
      >
        <Menu
          id={menuId}
          aria-label={groupLabel ?? t('common:expandMenu')}
          autoFocus="first"
          selectionMode="single"
          disallowEmptySelection
          selectedKeys={[selectedIndex]}
          onAction={(key) => choose(Number(key))}
        >
          {options.map((option, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a choice is known by its place.
            <MenuItem key={index} id={index} textValue={String(renderOptionLabel(option))}>
              {renderOptionLabel(option)}
            </MenuItem>
          ))}
        </Menu>
      </MenuPopover>
    </SplitButtonGroup>
  )
}
export default SplitButton
