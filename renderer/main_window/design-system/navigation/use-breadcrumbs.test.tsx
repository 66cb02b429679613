// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, Outlet, RouterProvider } from 'react-router'
import { afterEach, expect, test } from 'vitest'
import { create } from 'zustand'
import { i18n } from '#shared/localization'
import { type CrumbName, useBreadcrumbs } from './use-breadcrumbs.ts'

setI18n(i18n)
afterEach(cleanup)

const useNames = create<Record<string, string>>()(() => ({}))
const nameOf = (placeholder: string, param: string): CrumbName => ({
  placeholder,
  subscribe: useNames.subscribe,
  read: (params) => params[param] && useNames.getState()[params[param]],
})

const Way = () => (
  <output>
    {useBreadcrumbs()
      .items.map(({ label, href }) => `${label} (${href})`)
      .join(' / ')}
  </output>
)
const way = () => screen.getByRole('status').textContent

test('the way to a page names its records as soon as they are known', () => {
  const routes = [
    {
      path: '/profiles',
      handle: { crumbKey: 'common:profile.title' },
      Component: Outlet,
      children: [
        {
          path: 'edit/:profileId',
          handle: { crumbKey: ':profileId', crumbNames: [nameOf(':profileId', 'profileId')] },
          children: [{ path: 'share', Component: Way }],
        },
      ],
    },
  ]
  useNames.setState({ one: 'one' })
  render(
    <RouterProvider router={createMemoryRouter(routes, { initialEntries: ['/profiles/edit/one/share'] })} />,
  )
  expect(way()).toBe('App Controls (/profiles) / one (/profiles/edit/one)')
  // It looks like the key of a text, and names are nobody's keys.
  act(() => useNames.setState({ one: 'Work: save' }))
  expect(way()).toBe('App Controls (/profiles) / Work: save (/profiles/edit/one)')
})

test('of several names the last that applies counts', () => {
  const crumbNames = [
    nameOf('common:organization.title', 'organizationId'),
    nameOf('common:organization.title', 'managedOrgId'),
  ]
  const handle = { crumbKey: 'common:organization.title', crumbNames }
  useNames.setState({ ours: 'Ours', theirs: 'Theirs' })
  const at = (address: string) => {
    const routes = [
      { path: '/:organizationId', handle, Component: Way },
      { path: '/:organizationId/managed/:managedOrgId', handle, Component: Way },
    ]
    render(<RouterProvider router={createMemoryRouter(routes, { initialEntries: [address] })} />)
    const text = way()
    cleanup()
    return text
  }
  expect(at('/ours')).toBe('Ours (/ours)')
  expect(at('/ours/managed/theirs')).toBe('Theirs (/ours/managed/theirs)')
  expect(at('/ours/managed/unknown')).toBe('Ours (/ours/managed/unknown)')
})
