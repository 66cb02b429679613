// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { withAlpha } from '../theme/with-alpha.ts'
import { Icon, type IconName, loadIcons } from './index.ts'

await loadIcons()
afterEach(cleanup)

test.each([
  [{ size: 3 }, '3rem'],
  [{ size: 4 }, '0.25rem'],
  [{ size: 24 }, '1.5rem'],
  [{ size: 100 }, '6.25rem'],
  [{ size: 2, sizeInPx: 20 }, '20px'],
  [{}, '1rem'],
])('an icon with %o is %s large', (props, side) => {
  const { container } = render(<Icon name="home" {...props} />)
  const glyph = container.querySelector('svg')
  expect([glyph?.getAttribute('width'), glyph?.getAttribute('height')]).toEqual([side, side])
})

test('an icon is read out only when it has a label', () => {
  render(
    <button type="button">
      <Icon name="home" ariaLabel="Home" />
      <Icon name="star" />
    </button>,
  )
  expect(screen.getByRole('button', { name: 'Home' })).toBeTruthy()
})

test('a name from elsewhere without a drawing takes no room', () => {
  const { container } = render(<Icon name={'constructor' as IconName} />)
  expect(container.firstElementChild?.children.length).toBe(0)
})

test('a colour with three digits is as see-through as its long form', () => {
  expect(withAlpha('#abc', 0.5)).toBe('rgba(170, 187, 204, 0.5)')
  expect(withAlpha('aabbcc', 0.5)).toBe('rgba(170, 187, 204, 0.5)')
  expect(() => withAlpha('#abcd', 0.5)).toThrow('Invalid hex color: #abcd')
})
