import type { RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { displayNameOf } from '#renderer/controls'
import { Menu, MenuItem, MenuPopover } from '#renderer/design-system/kit'
import type { UserDevice } from '#shared/devices'

const DeviceItem = styled(MenuItem)`
  min-height: 2.75rem;
`

interface DeviceMenuProps {
  triggerRef: RefObject<HTMLElement | null>
  devices: readonly UserDevice[]
  currentId: string | undefined
  onChoose(id: string): void
  onClose(): void
}

/** The devices to choose from. It loads when it is opened: most people have a single device, and never see it. */
export const DeviceMenu = ({ triggerRef, devices, currentId, onChoose, onClose }: DeviceMenuProps) => {
  const { t } = useTranslation()
  return (
    <MenuPopover isOpen onOpenChange={onClose} triggerRef={triggerRef} placement="bottom start">
      <Menu
        autoFocus="first"
        aria-label={t('common:device.swap.titlePlural')}
        selectionMode="single"
        selectedKeys={currentId ? [currentId] : []}
        onAction={(id) => onChoose(String(id))}
      >
        {devices.map((device) => (
          <DeviceItem key={device.id} id={device.id}>
            {displayNameOf(device)}
          </DeviceItem>
        ))}
      </Menu>
    </MenuPopover>
  )
}
