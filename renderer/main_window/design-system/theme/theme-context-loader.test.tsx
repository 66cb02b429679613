// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { use } from 'react'
import { useTheme } from 'styled-components'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ThemeContext } from './theme-context.ts'
import { ThemeContextLoader } from './theme-context-loader.tsx'

let isDark: boolean
let tellOfChange: (event: { matches: boolean }) => void

beforeEach(() => {
  isDark = true
  localStorage.clear()
  vi.spyOn(window, 'matchMedia').mockImplementation(
    () =>
      ({
        matches: isDark,
        addEventListener: (_: string, listener: typeof tellOfChange) => {
          tellOfChange = listener
        },
        removeEventListener: () => {},
      }) as unknown as MediaQueryList,
  )
})
afterEach(cleanup)

const Look = () => {
  const { mode, panelPosition, panelOrientation } = useTheme()
  const { theme, scaleSize, setThemeDirectly } = use(ThemeContext)
  return (
    <button type="button" onClick={() => setThemeDirectly('dark')}>
      {[mode, theme, panelPosition, panelOrientation, scaleSize].join(' ')}
    </button>
  )
}
const show = () =>
  render(
    <ThemeContextLoader>
      <Look />
    </ThemeContextLoader>,
  )
const look = () => screen.getByRole('button').textContent

test('the look follows the system, and a direct choice until the system changes again', () => {
  show()
  expect(look()).toBe('dark dark left vertical 16')
  act(() => tellOfChange({ matches: false }))
  expect(look()).toBe('light light left vertical 16')
  act(() => screen.getByRole('button').click())
  expect(look()).toContain('dark dark')
  act(() => tellOfChange({ matches: false }))
  expect(look()).toContain('light light')
})

test.each([
  ['{"uiScaleSize":20}', 20],
  ['{"uiScaleSize":0}', 16],
  ['{"uiScaleSize":"big"}', 16],
  ['null', 16],
  ['{broken', 16],
])('with the stored settings %s the scale is %i', (settings, scale) => {
  localStorage.setItem('appSettings', settings)
  show()
  expect(look()).toBe(`dark dark left vertical ${scale}`)
})
