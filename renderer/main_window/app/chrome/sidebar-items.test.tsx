// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react'
import type { ReactNode } from 'react'
import { setI18n } from 'react-i18next'
import { expect, test } from 'vitest'
import { extensionsNavigation } from '#renderer/extensions/pages'
import { RegisteredRoutes } from '#renderer/navigation'
import { i18n, locales } from '#shared/localization'
import { hasOrganizationPages, useSidebarItems } from './sidebar-items.ts'

setI18n(i18n)

test.each([
  [[], false],
  [[{ maxMembers: 1 }], false],
  [[{ maxMembers: 5 }], true],
  [[{ maxMembers: 1, originatedByOrganizationId: 'parent' }], true],
  [[{ maxMembers: 1 }, { maxMembers: 1 }], true],
])('members of %j see the organizations: %s', (organizations, isShown) => {
  expect(hasOrganizationPages(organizations.map((organization) => ({ organization })))).toBe(isShown)
})

/** Where every page is there. */
const everyRoute = [
  '/',
  '/projects',
  '/scheduled-tasks',
  '/ai-history',
  '/use-cases',
  '/devices',
  '/profiles',
  '/settings',
  '/support',
  ...extensionsNavigation.map(({ path }) => path),
].map((path) => ({ path }))

test.each(locales.display)('no name in the navigation means two places in %s', async (language) => {
  await i18n.changeLanguage(language)
  const wrapper = ({ children }: { children: ReactNode }) => (
    <RegisteredRoutes value={everyRoute}>{children}</RegisteredRoutes>
  )
  const { topItems, bottomItems } = renderHook(useSidebarItems, { wrapper }).result.current
  const names = [...topItems, ...bottomItems].flatMap(({ label, submenu = [] }) => [
    label,
    ...submenu.map((entry) => entry.label),
  ])
  expect(names.filter((name, index) => names.indexOf(name) < index)).toEqual([])
  expect(names).toHaveLength(everyRoute.length + 1)
  await i18n.changeLanguage('en')
})

test('the navigation leads only to pages that there are', () => {
  const routes = ['/', '/projects', '/extensions', '/extensions/skills', '/support'].map((path) => ({ path }))
  const wrapper = ({ children }: { children: ReactNode }) => (
    <RegisteredRoutes value={routes}>{children}</RegisteredRoutes>
  )
  const { topItems, bottomItems } = renderHook(useSidebarItems, { wrapper }).result.current
  const seen = topItems.map(({ label, submenu }) => [label, submenu?.map((entry) => entry.label)])
  expect(seen).toEqual([
    ['Workspace', ['Projects']],
    ['Extensions', ['Discover', 'Skills']],
  ])
  expect(bottomItems.map(({ id }) => id)).toEqual(['support'])
})
