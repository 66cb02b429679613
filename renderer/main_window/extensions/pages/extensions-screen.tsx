import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { NavLink, Outlet, useLocation } from 'react-router'
import { styled } from 'styled-components'
import { PageWrapper } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { MixinFadesSideways } from '#renderer/design-system/layout'
import { ToolbarPage } from '#renderer/design-system/page'
import { useMcpSync, useSkillsSync } from '#renderer/extensions/stores'
import { idOfRepeated } from '#shared/accessibility'
import { borderRadius } from '#shared/theme'
import { extensionsNavigation, sidebarIdOf } from './navigation.ts'

/** One line, which scrolls sideways when the window is narrow. */
const Strip = styled.nav`
  position: relative;
  display: flex;
  gap: 0.25rem;
  margin: 0 -0.25rem 0.5rem;
  padding: 0.25rem;
  overflow-x: auto;
  scrollbar-width: none;
  ${MixinFadesSideways}
`

const Place = styled(NavLink)`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  gap: 0.4375rem;
  min-height: 2.5rem;
  padding-inline: 0.75rem;
  border-radius: ${borderRadius.pill};
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.875rem;
  text-decoration: none;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[aria-current] {
    background: ${({ theme }) => theme.button.accent.background};
    color: ${({ theme }) => theme.button.accent.text};
    font-weight: 600;
  }
`

const Navigation = () => {
  const { t } = useTranslation()
  const { pathname } = useLocation()
  const strip = useRef<HTMLElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page is another current link.
  useEffect(() => {
    const { current } = strip
    const place = current?.querySelector<HTMLElement>('[aria-current]')
    if (!current || !place) return
    // Told at once, and when the window, the language or the size of texts change.
    const sizes = new ResizeObserver(() => {
      current.scrollLeft = place.offsetLeft - (current.clientWidth - place.offsetWidth) / 2
    })
    sizes.observe(current)
    sizes.observe(place)
    return () => sizes.disconnect()
  }, [pathname])
  return (
    <Strip ref={strip} id="extensions-pages" aria-label={t('common:extensions.nav.label')}>
      {extensionsNavigation.map(({ id, path, labelKey, icon, isExact }) => (
        <Place key={id} id={idOfRepeated(sidebarIdOf(id))} to={path} end={isExact}>
          <Icon name={icon} size={1} />
          {t(labelKey)}
        </Place>
      ))}
    </Strip>
  )
}

/** The frame of the pages on which people extend the assistant. */
export const ExtensionsScreen = () => {
  const { t } = useTranslation()
  const { pathname } = useLocation()
  useSkillsSync()
  useMcpSync()
  return (
    <ToolbarPage>
      {/* Each of these pages has a title of its own, though all read the same, and so begins at its top. */}
      <PageWrapper key={pathname.split('/')[2]} title={t('common:extensions.title')} />
      <Navigation />
      <div>
        <Outlet />
      </div>
    </ToolbarPage>
  )
}
