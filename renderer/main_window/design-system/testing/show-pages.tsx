import { render } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, type RouteObject, RouterProvider } from 'react-router'
import { followVisits } from '#renderer/navigation'
import { i18n } from '#shared/localization'
import { ThemeContextLoader } from '../theme/theme-context-loader.tsx'

/** Shows pages as in a window, beginning with the one at the path. */
export const showPages = (routes: RouteObject[], path = '/') => {
  setI18n(i18n)
  const router = createMemoryRouter(routes, { initialEntries: [path] })
  followVisits(router)
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  return router
}
