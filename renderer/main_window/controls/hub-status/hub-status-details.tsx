import { type RefObject, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MenuPopover, PopoverContent } from '#renderer/design-system/kit'
import { useCurrentUserStore } from '#renderer/session'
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
  const isConnected = useCurrentUserStore((state) => state.signalRConnected)
  const content = useRef<HTMLElement>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a remedy that worked is gone, and the focus with it
  useEffect(() => {
    if (document.activeElement === document.body) content.current?.focus()
  }, [isConnected])

  return (
    <MenuPopover isOpen placement="bottom" triggerRef={triggerRef} onOpenChange={onClose}>
      <Details ref={content} id={id} aria-label={t('common:home.connection')}>
        <RemoteLinkStatus borderless />
      </Details>
    </MenuPopover>
  )
}
