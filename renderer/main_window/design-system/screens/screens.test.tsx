// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '#shared/localization'
import { ThemeContextLoader } from '../theme/theme-context-loader.tsx'
import { RouteErrorBoundary } from './route-error-boundary.tsx'
import { UnsavedChangesDialog } from './unsaved-changes-dialog.tsx'

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

const visit = (path: string, page: React.ReactNode, errorElement?: React.ReactNode) => {
  setI18n(i18n)
  const routes = [
    { path, element: page, errorElement },
    { path: '*', element: 'elsewhere' },
  ]
  const router = createMemoryRouter(routes, { initialEntries: [path] })
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  return router
}
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))

const editPage = (onSave: () => Promise<void>, hasChanges = true) => {
  const setHasChanges = vi.fn()
  const router = visit(
    '/macros',
    <UnsavedChangesDialog hasChanges={hasChanges} setHasChanges={setHasChanges} onSave={onSave} />,
  )
  const leave = async (path = '/home') => {
    await act(() => router.navigate(path))
    return router.state.location.pathname
  }
  return { router, setHasChanges, leave }
}

test('changes are saved before the page is left, and kept with the page when that fails', async () => {
  const onSave = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(undefined)
  const { leave, router } = editPage(onSave)
  expect(await leave()).toBe('/macros')
  press('Save and Exit')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(await leave()).toBe('/macros')
  press('Save and Exit')
  await waitFor(() => expect(router.state.location.pathname).toBe('/home'))
  expect(onSave).toHaveBeenCalledTimes(2)
})

test('a page can be left without saving, or kept', async () => {
  const onSave = vi.fn()
  const { leave, router, setHasChanges } = editPage(onSave)
  await leave()
  press('Close')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect([await leave(), setHasChanges.mock.calls]).toEqual(['/macros', []])
  press('Exit without saving')
  await waitFor(() => expect(router.state.location.pathname).toBe('/home'))
  expect([setHasChanges.mock.calls, onSave.mock.calls]).toEqual([[[false]], []])
})

test('nobody is asked without changes, or on the way deeper into the page', async () => {
  expect(await editPage(vi.fn()).leave('/macros/1')).toBe('/macros/1')
  cleanup()
  expect(await editPage(vi.fn(), false).leave()).toBe('/home')
})

const failure = new Error('broken')
const Broken = () => {
  throw failure
}

test('a page that fails is told once, and has a way back', async () => {
  const onError = vi.fn()
  const router = visit('/broken', <Broken />, <RouteErrorBoundary onError={onError} />)
  screen.getByRole('heading', { name: 'Something went wrong' })
  screen.getByRole('button', { name: 'Reload' })
  expect(onError.mock.calls).toEqual([[failure]])
  press('Back to Workspace')
  await waitFor(() => expect(router.state.location.pathname).toBe('/'))
  screen.getByText('elsewhere')
})
