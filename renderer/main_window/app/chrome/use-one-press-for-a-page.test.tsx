// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { createMemoryRouter, Link, Outlet, RouterProvider } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { useOnePressForAPage } from './use-one-press-for-a-page.ts'

afterEach(cleanup)

const Layout = () => {
  useOnePressForAPage()
  return <Outlet />
}

test('the second press of a double click on a link reaches nothing on the next page, and a new press does', async () => {
  const onDelete = vi.fn()
  const pages = [
    { path: '/', element: <Link to="/next">Next</Link> },
    {
      path: '/next',
      element: (
        <button type="button" onClick={onDelete}>
          Delete
        </button>
      ),
    },
  ]
  render(<RouterProvider router={createMemoryRouter([{ Component: Layout, children: pages }])} />)
  fireEvent.click(screen.getByRole('link'), { detail: 1 })
  const button = await screen.findByRole('button')
  fireEvent.click(button, { detail: 2 })
  expect(onDelete).not.toHaveBeenCalled()
  fireEvent.click(button, { detail: 1 })
  expect(onDelete).toHaveBeenCalledOnce()
})
