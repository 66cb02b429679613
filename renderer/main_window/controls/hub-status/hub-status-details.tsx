import type { RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MenuPopover, PopoverContent } from '#renderer/design-system/kit'
import { RemoteLinkStatus } from './remote-link-status.tsx'

const Details = styled(PopoverContent)`
  max-width: 300px;
`

interface HubStatusDetailsProps {
  id: string
  triggerRef: RefObject<HTMLElement | null>
  onClose(): void
}

export const HubStatusDetails = ({ id, triggerRef, onClose }: HubStatusDetailsProps) => {
  const { t } = useTranslation()
  return (
    <MenuPopover isOpen placement="bottom" triggerRef={triggerRef} onOpenChange={onClose}>
      <Details id={id} aria-label={t('common:home.connection')}>
        <RemoteLinkStatus borderless />
      </Details>
    </MenuPopover>
  )
}
