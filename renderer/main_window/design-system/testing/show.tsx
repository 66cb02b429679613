import { render } from '@testing-library/react'
import type { ReactNode } from 'react'
import { setI18n } from 'react-i18next'
import { MemoryRouter } from 'react-router'
import { i18n } from '#shared/localization'
import { ThemeContextLoader } from '../theme/theme-context-loader.tsx'

/** Shows components as in a window: with the theme, the English texts and a route. */
export const show = (children: ReactNode, route = '/') => {
  setI18n(i18n)
  const inWindow = (content: ReactNode) => (
    <MemoryRouter initialEntries={[route]}>
      <ThemeContextLoader>{content}</ThemeContextLoader>
    </MemoryRouter>
  )
  const { rerender, ...rest } = render(inWindow(children))
  return { ...rest, update: (content: ReactNode) => rerender(inWindow(content)) }
}
