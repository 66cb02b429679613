import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { styled } from 'styled-components'
import { getCorrectedHref } from '../hooks/index.ts'
import { Icon } from '../icons/index.ts'
import { MixinFadesDown } from '../layout/index.ts'
import {
  innerFocusRing,
  MixinMenuCollapseHide,
  MixinMenuItemRow,
  MixinMenuMediaHide,
} from '../menus/index.ts'
import { type SidebarItem, SidebarMenuItem, SidebarSubMenuItem } from './menu-items.tsx'
import { useSidebarStore } from './sidebar-store.ts'

const Navigation = styled.nav`
  display: flex;
  flex-shrink: 0;
  flex-direction: column;
  max-width: 12.5rem;
  border-inline-end: 1px solid ${({ theme }) => theme.color.sidebarDivider};
`

const Top = styled.div`
  flex: 1;
  padding-block: 0.5rem;
  overflow: hidden auto;
  scrollbar-width: none;
  ${MixinFadesDown}
`

/** Keeps the navigation as wide as its longest names need, so that no page moves when a group opens. */
const Width = styled.div`
  width: 12rem;
  ${MixinMenuMediaHide}
  ${MixinMenuCollapseHide}
`

const Bottom = styled.div`
  flex-shrink: 0;
  padding-block: 0.25rem;
  border-top: 1px solid ${({ theme }) => theme.color.sidebarDivider};
`

const List = styled.ul`
  margin: 0;
  padding: 0;
  list-style: none;
`

const Row = styled.div`
  ${MixinMenuItemRow}
`

const SubList = styled(List)`
  padding-bottom: 1.25rem;
  ${MixinMenuMediaHide}
  ${MixinMenuCollapseHide}
`

const Toggle = styled.button`
  flex-shrink: 0;
  min-width: 30px;
  height: 2.5rem;
  padding: 0;
  border: 0;
  background: none;
  color: inherit;
  cursor: pointer;
  ${innerFocusRing}
  ${MixinMenuMediaHide}
  ${MixinMenuCollapseHide}

  & > [aria-hidden] {
    @media (prefers-reduced-motion: no-preference) {
      transition: transform 0.3s ease-in-out;
    }
  }

  &[aria-expanded='true'] > [aria-hidden] {
    transform: rotate(180deg);
  }
`

interface SidebarNavigationMenuProps {
  topMenuItems: readonly SidebarItem[]
  /** Stay in sight while the others scroll. */
  bottomMenuItems: readonly SidebarItem[]
  /** Stands above the top items. */
  prefixComponent?: ReactNode
}

/** The main window's way to all of its sections. */
export const SidebarNavigationMenu = ({
  topMenuItems,
  bottomMenuItems,
  prefixComponent,
}: SidebarNavigationMenuProps) => {
  const { t } = useTranslation()
  const { pathname } = useLocation()
  const isCollapsed = useSidebarStore((state) => state.isCollapsed)
  const [open, setOpen] = useState<Readonly<Record<string, boolean>>>({})

  // Whoever goes to a group's pages sees them, at once: what stands below would jump. Only its button closes a group.
  const groups = [...topMenuItems, ...bottomMenuItems].filter(({ submenu }) => submenu)
  const openCurrentGroups = useEffectEvent(() => {
    const current = groups.filter(({ href = '' }) => pathname.startsWith(getCorrectedHref(href)))
    setOpen((before) => ({ ...before, ...Object.fromEntries(current.map(({ label }) => [label, true])) }))
  })
  const groupsKey = JSON.stringify(groups.map(({ label, href }) => [label, href]))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new path or other groups make it look again
  useLayoutEffect(openCurrentGroups, [pathname, groupsKey])

  // In a low window the page's own entry may lie below the edge. Nothing moves under a pointer that has just chosen it.
  const top = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another path has another entry
  useEffect(() => {
    // Its group opens first.
    const frame = requestAnimationFrame(() => {
      if (top.current?.matches(':hover')) return
      const entries = top.current?.querySelectorAll('[aria-current]') ?? []
      ;[...entries].at(-1)?.scrollIntoView({ block: 'nearest' })
    })
    return () => cancelAnimationFrame(frame)
  }, [pathname])

  const list = (items: readonly SidebarItem[]) => (
    <List role="menubar">
      {items.map((item) => {
        const { label, submenu, activeSub } = item
        const isOpen = open[label] ?? false
        return (
          <li key={item.id ?? label} role="none">
            <Row>
              <SidebarMenuItem item={item} />
              {submenu && !activeSub && (
                <Toggle
                  type="button"
                  role="menuitem"
                  aria-haspopup="true"
                  aria-expanded={isOpen}
                  aria-label={t('common:menu.expand')}
                  onClick={() => setOpen({ ...open, [label]: !isOpen })}
                >
                  <Icon name="expandArrow" size={8} />
                </Toggle>
              )}
            </Row>
            {/* As a menu it would count as one that has just opened whenever a dialog over it closes. */}
            {submenu && isOpen && (
              <SubList role="group" aria-label={label}>
                {submenu.map((subItem) => (
                  <li key={subItem.id} role="none">
                    <SidebarSubMenuItem subItem={subItem} />
                  </li>
                ))}
              </SubList>
            )}
          </li>
        )
      })}
    </List>
  )

  return (
    <Navigation aria-label={t('common:navigation.sidebar')} data-collapsed={isCollapsed}>
      <Top ref={top}>
        <Width />
        {prefixComponent}
        {list(topMenuItems)}
      </Top>
      {bottomMenuItems.length > 0 && <Bottom>{list(bottomMenuItems)}</Bottom>}
    </Navigation>
  )
}
