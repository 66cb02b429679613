import type { ComponentProps, KeyboardEvent, ReactNode, RefObject } from 'react'
import { Menu, MenuPopover } from '#renderer/design-system/kit'
import { useSolidWindow } from './solid-window.ts'

interface ComposerMenuProps extends Pick<ComponentProps<typeof MenuPopover>, 'isOpen' | 'onOpenChange'> {
  triggerRef: RefObject<HTMLElement | null>
  label: string
  /** Of the entry that is chosen now. */
  selectedKey?: string
  onAction(key: string): void
  onKeyDownCapture?(event: KeyboardEvent): void
  children: ReactNode
}

/** The choices behind one of the composer's buttons. */
export const ComposerMenu = ({
  isOpen = false,
  onOpenChange,
  triggerRef,
  label,
  selectedKey,
  onAction,
  onKeyDownCapture,
  children,
}: ComposerMenuProps) => {
  useSolidWindow(isOpen)
  return (
    <MenuPopover
      isOpen={isOpen}
      onOpenChange={onOpenChange}
      triggerRef={triggerRef}
      placement="bottom start"
      offset={4}
      containerPadding={8}
    >
      <div onKeyDownCapture={onKeyDownCapture}>
        <Menu
          autoFocus="first"
          aria-label={label}
          selectionMode="single"
          selectedKeys={selectedKey ? [selectedKey] : []}
          onAction={(key) => onAction(String(key))}
        >
          {children}
        </Menu>
      </div>
    </MenuPopover>
  )
}
