import { isNotNil, uniqBy } from 'es-toolkit'
import { lazy, Suspense, useRef, useState } from 'react'
import { Trans, useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import {
  displayNameOf,
  isUnnamedComputer,
  selectShownDevice,
  useCurrentDeviceStore,
  useDeviceStore,
} from '#renderer/controls'
import { usePanelRedirect } from '#renderer/controls/devices'
import { MixinFocusVisible } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { MixinTruncate, MixinTypographyDisplayMedium } from '#renderer/design-system/type'
import { getRoute, panelRoute } from '#renderer/navigation'
import type { UserDevice } from '#shared/devices'
import { borderRadius } from '#shared/theme'

const DeviceMenu = lazy(async () => ({ default: (await import('./device-menu.tsx')).DeviceMenu }))

const Heading = styled.h1`
  display: flex;
  gap: 0.375rem;
  width: 100%;
  margin: 0;
  color: ${({ theme }) => theme.color.text};
  ${MixinTypographyDisplayMedium}
`

/** Its ground shows under the pointer, and its text stays on the page's edge. */
const DeviceButton = styled.button`
  display: flex;
  align-items: center;
  gap: 0.375rem;
  max-width: calc(100% + 0.5rem);
  min-height: 2.75rem;
  margin-inline-start: -0.5rem;
  padding: 0 0.5rem;
  border: 0;
  border-radius: ${borderRadius.md};
  background: none;
  color: inherit;
  font: inherit;
  letter-spacing: inherit;
  cursor: pointer;

  &:hover,
  &[aria-expanded='true'] {
    background: ${({ theme }) => theme.color.tint};
  }

  ${MixinFocusVisible}
`

const Arrow = styled(Icon)<{ $isUp: boolean }>`
  margin-inline-start: 0.125rem;
  color: ${({ theme }) => theme.color.textBodyLight};
  transform: ${({ $isUp }) => $isUp && 'rotate(180deg)'};

  @media (prefers-reduced-motion: no-preference) {
    transition: transform 0.15s;
  }
`

/** The title. Where it has no room the device's name is cut, not what is said about it. */
const Whole = styled.span`
  display: flex;
  min-width: 0;
  white-space: pre;
`

const DeviceName = styled.span`
  ${MixinTruncate}
`

/**
 * The devices that can be worked with. The one that is controlled may have left meanwhile: it still stands there, and
 * with it this computer, so that people find back.
 */
const useDeviceChoices = (current: UserDevice | undefined) => {
  const connected = useDeviceStore((state) => state.connectedDevices)
  const ownId = useCurrentDeviceStore((state) => state.id)
  const own = useDeviceStore((state) => state.getLocalDevice(ownId ?? null))
  return uniqBy([...connected, own, current].filter(isNotNil), ({ id }) => id)
}

/** Names the device that Norvanta works for, and lets people choose another one. */
export const DeviceSwapMenu = () => {
  const { t } = useTranslation()
  const { redirectToPanel } = usePanelRedirect()
  // None when this computer was taken out of the account; any other one's name would be wrong.
  const current = useDeviceStore(selectShownDevice)
  const devices = useDeviceChoices(current)
  const [isOpen, setIsOpen] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)

  const choose = (id: string) => {
    setIsOpen(false)
    // Not the shown one: the panel stays with a device that has left the account until people choose another.
    const { outputDeviceId, virtualDeviceId } = useDeviceStore.getState()
    if (id === (outputDeviceId ?? virtualDeviceId)) return
    redirectToPanel(id, getRoute(panelRoute(id)), 'panel')
  }
  const title =
    !current || isUnnamedComputer(current) ? (
      t('common:workspace.titleHere')
    ) : (
      <Whole>
        <Trans
          i18nKey="common:workspace.title"
          values={{ name: displayNameOf(current) }}
          components={{ device: <DeviceName /> }}
          shouldUnescape
        />
      </Whole>
    )
  // With a single device there is nothing to choose.
  if (devices.length < 2) return <Heading id="device-swap">{title}</Heading>
  return (
    <Heading id="device-swap">
      <DeviceButton
        ref={trigger}
        type="button"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-description={t('common:device.swap.titlePlural')}
        onClick={() => setIsOpen(!isOpen)}
      >
        {title}
        <Arrow name="expandArrow" size={1.25} $isUp={isOpen} />
      </DeviceButton>
      {isOpen && (
        <Suspense fallback={null}>
          <DeviceMenu
            triggerRef={trigger}
            devices={devices}
            currentId={current?.id}
            onChoose={choose}
            onClose={() => setIsOpen(false)}
          />
        </Suspense>
      )}
    </Heading>
  )
}
