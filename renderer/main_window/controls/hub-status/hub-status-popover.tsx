import { lazy, Suspense, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useTheme } from 'styled-components'
import { PlainIconButton } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { VisuallyHidden } from '#renderer/design-system/type'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import { useHubAbsence } from './hub-absence.ts'

const Details = lazy(async () => ({ default: (await import('./hub-status-details.tsx')).HubStatusDetails }))

const ID = 'signalr-popover'

/** Shows in the toolbar whether this computer is linked with the others; a press tells more. */
export const HubStatusPopover = () => {
  const { t } = useTranslation()
  const { titleBar } = useTheme()
  const isSignedIn = useAuthStore((state) => state.isAuthenticated)
  const isConnected = useCurrentUserStore((state) => state.signalRConnected)
  const isMissing = useHubAbsence((state) => state.isLong)
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)

  if (!isSignedIn) return null
  return (
    <>
      <PlainIconButton
        ref={trigger}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        aria-controls={isOpen ? ID : undefined}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Icon
          name={isMissing ? 'connectionOffline' : 'connectionStatusOn'}
          size={24}
          color={isMissing ? titleBar.indicator : titleBar.text}
          style={{ opacity: isConnected || isMissing ? 1 : 0.5 }}
        />
        <VisuallyHidden>{t(isConnected ? 'common:connected' : 'common:noConnection')}</VisuallyHidden>
      </PlainIconButton>
      {isOpen && (
        <Suspense fallback={null}>
          <Details id={ID} triggerRef={trigger} onClose={() => setIsOpen(false)} />
        </Suspense>
      )}
    </>
  )
}
