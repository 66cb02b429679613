// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { EasyButton } from '../buttons/index.ts'
import { show } from '../testing/show.tsx'
import { ThemeContextLoader } from '../theme/theme-context-loader.tsx'
import { SidebarContainer, type SidebarItem, SidebarNavigationMenu } from './index.ts'

afterEach(cleanup)

const topItems: SidebarItem[] = [
  {
    icon: 'squaredMenu',
    label: 'Workspace',
    href: '/',
    submenu: [{ id: 'projects', label: 'Projects', href: 'projects' }],
  },
  {
    icon: 'hub',
    label: 'Extensions',
    href: '/extensions',
    submenu: [
      { id: 'discover', label: 'Discover', href: '/extensions', activeStateMatchCriteria: 'exact' },
      { id: 'all', label: 'All', href: '/extensions' },
    ],
  },
  { icon: 'deviceManager', label: 'Devices', href: '/devices' },
]
const menu = <SidebarNavigationMenu topMenuItems={topItems} bottomMenuItems={[]} />

const item = (name: string) => screen.getByRole('menuitem', { name })
const group = (name: string) => screen.queryByRole('group', { name })
const toggleOf = (name: string) =>
  within(item(name).parentElement ?? document.body).getByRole('menuitem', { name: 'Expand menu' })

/** The bar before an item tells by its colour. */
const isMarked = (name: string) => {
  const bar = item(name).previousElementSibling
  return bar !== null && getComputedStyle(bar).backgroundColor !== 'transparent'
}

describe('groups', () => {
  test('open for whoever comes to one of their pages, and stay open', () => {
    show(menu, '/extensions/skills')
    expect(group('Extensions')).not.toBeNull()
    fireEvent.click(toggleOf('Extensions'))
    expect(group('Extensions')).toBeNull()
    expect(toggleOf('Extensions').getAttribute('aria-expanded')).toBe('false')

    fireEvent.click(toggleOf('Extensions'))
    fireEvent.click(item('Devices'))
    expect(group('Extensions')).not.toBeNull()
  })

  test('that hold the start page open again on every way', () => {
    show(menu, '/devices')
    fireEvent.click(toggleOf('Workspace'))
    expect(group('Workspace')).toBeNull()
    fireEvent.click(item('Extensions'))
    expect(group('Workspace')).not.toBeNull()
  })
})

test.each([
  { route: '/devices', marked: ['Devices'] },
  { route: '/devices/new', marked: [] },
  { route: '/extensions', marked: ['Extensions', 'Discover', 'All'] },
  { route: '/extensions/skills', marked: ['All'] },
  { route: '/projects/7', marked: ['Projects'] },
])('on $route the marks stand at $marked', ({ route, marked }) => {
  show(menu, route)
  const names = ['Workspace', 'Projects', 'Extensions', 'Devices']
  if (group('Extensions')) names.push('Discover', 'All')
  expect(names.filter(isMarked).sort()).toEqual([...marked].sort())
})

test('while it is not known who the user is, there is a way out and nothing to navigate', () => {
  show(
    <SidebarContainer isLoading topItems={topItems}>
      Page
    </SidebarContainer>,
  )
  screen.getByText('Authenticating...')
  screen.getByRole('button', { name: 'Reload' })
  expect(screen.queryByRole('navigation') ?? screen.queryByRole('main')).toBeNull()
})

test('a page fades into the next one, but not below a dialog, which nothing would reach until then', async () => {
  const fade = vi.fn((update: () => void) => {
    update()
    return { finished: Promise.resolve(), ready: Promise.resolve(), updateCallbackDone: Promise.resolve() }
  })
  Object.assign(document, { startViewTransition: fade })
  const links = (
    <ThemeContextLoader>
      <EasyButton to="/settings?scrollToSection=camera">Camera</EasyButton>
      <SidebarNavigationMenu
        topMenuItems={[{ icon: 'settings', label: 'Settings', href: '/settings' }]}
        bottomMenuItems={[{ icon: 'help', label: 'Support', href: '/support' }]}
      />
    </ThemeContextLoader>
  )
  const router = createMemoryRouter([
    { path: '/settings', handle: { isDialog: true }, element: links },
    { path: '*', element: links },
  ])
  render(<RouterProvider router={router} />)
  const press = async (name: string) => {
    await act(async () => fireEvent.click(screen.getByText(name)))
    return [router.state.location.pathname, fade.mock.calls.length]
  }
  expect(await press('Camera')).toEqual(['/settings', 0])
  expect(await press('Support')).toEqual(['/support', 1])
  expect(await press('Settings')).toEqual(['/settings', 1])
  Reflect.deleteProperty(document, 'startViewTransition')
})
