import { type PointerEventHandler, type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { Menu, MenuItem, MenuPopover } from '#renderer/design-system/kit'
import { useIsRouteRegistered } from '#renderer/navigation'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import type { IconName } from '#shared/theme'

/** Fixed in pixels: the slider for the text size must not grow away from under the pointer. */
const Content = styled.div`
  width: min(320px, calc(100vw - 2rem));
`

const Settings = styled.section`
  padding: 0.625rem 0.625rem 1rem;
  border-bottom: 1px solid ${({ theme }) => theme.color.border};
`

const Entries = styled(Menu)`
  padding-top: 0.25rem;
`

const LastEntry = styled(MenuItem)`
  position: relative;
  margin-top: 0.5rem;

  &::before {
    position: absolute;
    inset: -0.3125rem 0 auto;
    border-top: 1px solid ${({ theme }) => theme.color.border};
    content: '';
  }
`

interface Entry {
  id: string
  icon: IconName
  label: string
  onAction(): void
}

interface AccountMenuProps {
  triggerRef: RefObject<HTMLElement | null>
  settingsHref: string
  notificationHref: string
  /** Opened by a press, so the keyboard goes on in here. */
  takesFocus: boolean
  onClose(): void
  onPoint: PointerEventHandler
  onLeave(isInUse: () => boolean): void
  onLanguage(): void
  onSignOut(): void
  children: ReactNode
}

export const AccountMenu = ({
  triggerRef,
  settingsHref,
  notificationHref,
  takesFocus,
  onClose,
  onPoint,
  onLeave,
  onLanguage,
  onSignOut,
  children,
}: AccountMenuProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const isRegistered = useIsRouteRegistered()
  const isSignedIn = useAuthStore((state) => state.isAuthenticated)
  const isVerified = useCurrentUserStore((state) => state.isEmailVerified)
  const content = useRef<HTMLDivElement>(null)

  useEffect(() => {
    if (takesFocus) content.current?.querySelector<HTMLElement>('select, input, [role=menuitem]')?.focus()
  }, [takesFocus])

  useEffect(() => {
    const isOutside = ({ target }: Event) =>
      !(target instanceof Node && (content.current?.contains(target) || triggerRef.current?.contains(target)))
    const closeOnPress = (event: PointerEvent) => {
      if (isOutside(event)) onClose()
    }
    // Opened by pointing, the focus may be anywhere.
    const closeOnEscape = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && isOutside(event)) onClose()
    }
    document.addEventListener('pointerdown', closeOnPress, true)
    document.addEventListener('keydown', closeOnEscape, true)
    return () => {
      document.removeEventListener('pointerdown', closeOnPress, true)
      document.removeEventListener('keydown', closeOnEscape, true)
    }
  }, [triggerRef, onClose])

  const pages = [
    { id: 'notifications', icon: 'alert', label: t('common:notifications.title'), href: notificationHref },
    { id: 'settings', icon: 'settings', label: t('common:account.settings'), href: settingsHref },
  ] as const
  const entries: Entry[] = [
    { id: 'language', icon: 'globe', label: t('common:localization.titleShort'), onAction: onLanguage },
    ...pages
      .filter(({ href }) => isSignedIn && isVerified && isRegistered(href))
      .map(({ href, ...entry }) => ({
        ...entry,
        onAction: () => {
          onClose()
          void navigate(href)
        },
      })),
  ]
  const show = ({ id, icon, label, onAction }: Entry, Item: typeof MenuItem = MenuItem) => (
    <Item key={id} id={id} textValue={label} onAction={onAction}>
      <Icon name={icon} size={1.25} />
      {label}
    </Item>
  )

  return (
    <MenuPopover
      isOpen
      isNonModal
      placement="bottom end"
      triggerRef={triggerRef}
      onOpenChange={onClose}
      shouldCloseOnInteractOutside={(element) => !triggerRef.current?.contains(element)}
    >
      <Content
        ref={content}
        onPointerEnter={onPoint}
        onPointerLeave={() => onLeave(() => content.current?.matches(':focus-within, :active') ?? false)}
      >
        {children && <Settings aria-label={t('common:settings.title')}>{children}</Settings>}
        <Entries aria-label={t('common:account.menu')}>
          {entries.map((entry) => show(entry))}
          {isSignedIn &&
            show(
              {
                id: 'signout',
                icon: 'logout',
                label: t('common:account.signout.title'),
                onAction: onSignOut,
              },
              LastEntry,
            )}
        </Entries>
      </Content>
    </MenuPopover>
  )
}
