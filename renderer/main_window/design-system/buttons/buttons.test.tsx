// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { type ReactNode, useState } from 'react'
import { MemoryRouter } from 'react-router'
import { styled } from 'styled-components'
import { afterEach, expect, test, vi } from 'vitest'
import { ThemeContextLoader } from '../theme/theme-context-loader.tsx'
import { Button, IconButton, QuickButton } from './index.ts'

const show = (children: ReactNode, scale = 16) => {
  localStorage.setItem('appSettings', JSON.stringify({ uiScaleSize: scale }))
  return render(
    <MemoryRouter>
      <ThemeContextLoader>{children}</ThemeContextLoader>
    </MemoryRouter>,
  )
}
afterEach(cleanup)

const iconSizes = (element: Element) =>
  [...element.querySelectorAll('svg')].map((svg) => svg.getAttribute('width'))

test('without an address it is a push button that submits nothing', () => {
  const onClick = vi.fn()
  show(
    <>
      <Button onClick={onClick}>Go</Button>
      <Button onClick={onClick} disabled>
        Stay
      </Button>
    </>,
  )
  for (const button of screen.getAllByRole('button')) button.click()
  expect(onClick).toHaveBeenCalledTimes(1)
  expect(screen.getByText('Go').closest('button')?.type).toBe('button')
})

const BusyButton = ({ onPress }: { onPress(): void }) => {
  const [isBusy, setIsBusy] = useState(false)
  const press = () => {
    onPress()
    setIsBusy(true)
  }
  return (
    <Button onClick={press} disabled={isBusy}>
      Go
    </Button>
  )
}

test('a button that is busy with its press keeps the keyboard, and takes no other press', () => {
  const onPress = vi.fn()
  show(<BusyButton onPress={onPress} />)
  const button = screen.getByRole('button')
  act(() => button.focus())
  act(() => button.click())
  act(() => button.click())
  expect(onPress).toHaveBeenCalledOnce()
  expect(button.hasAttribute('disabled')).toBe(false)
  expect(button.getAttribute('aria-disabled')).toBe('true')
  // People go to another program, where the button has sent them.
  fireEvent.blur(button)
  expect(button.hasAttribute('disabled')).toBe(false)
  act(() => button.blur())
  expect(button.hasAttribute('disabled')).toBe(true)
})

test.each([
  ['a web page in a new window shows that it leads out', { href: 'https://a.test', target: '_blank' }, 1],
  ['another scheme does not', { href: 'mailto:a@a.test', target: '_blank' }, 0],
  ['nor does a page in the same window', { href: 'https://a.test', target: undefined }, 0],
])('%s', (_, props, icons) => {
  show(<Button {...props}>Link</Button>)
  const link = screen.getByRole('link')
  expect(iconSizes(link)).toHaveLength(icons)
  expect(link.getAttribute('target')).toBe(props.target ?? '_self')
})

test('with both kinds of address it is a hyperlink', () => {
  show(
    <Button href="https://a.test/" to="/inside">
      Link
    </Button>,
  )
  expect(screen.getByRole('link').getAttribute('href')).toBe('https://a.test/')
})

test.each([{ href: 'https://a.test' }, { to: '/inside' }])('disabled, %o leads nowhere', (address) => {
  const onClick = vi.fn()
  show(
    <Button {...address} disabled onClick={onClick}>
      Link
    </Button>,
  )
  const link = screen.getByRole('link')
  link.click()
  expect(onClick).not.toHaveBeenCalled()
  expect(link.hasAttribute('href')).toBe(false)
  expect(link.getAttribute('aria-disabled')).toBe('true')
})

test('a text-styled button has small icons and the classes that banners restyle it by', () => {
  show(
    <>
      <Button startIcon="globe">framed</Button>
      <Button startIcon="globe" $color="text" $size="large">
        text
      </Button>
    </>,
  )
  const [framed, text] = screen.getAllByRole('button')
  expect(framed && iconSizes(framed)).toEqual(['1.5rem'])
  expect(text && iconSizes(text)).toEqual(['1rem'])
  expect(framed?.matches('.core-button:not(.text-button)')).toBe(true)
  expect(text?.matches('.core-button.text-button')).toBe(true)
})

test('sizes turn into large targets once the interface is enlarged', () => {
  const heightAt = (scale: number) => {
    const { unmount } = show(<Button>Go</Button>, scale)
    const { minHeight } = getComputedStyle(screen.getByRole('button'))
    unmount()
    return minHeight
  }
  expect(heightAt(16)).not.toBe('44px')
  expect(heightAt(17)).toBe('44px')
})

test('a styled button keeps the look it is given', () => {
  const Wide = styled(Button)`
    width: 50%;
  `
  show(<Wide $color="text">Go</Wide>)
  expect(screen.getByRole('button').classList).toContain('text-button')
})

test('an icon-only button is named for screen readers', () => {
  show(
    <>
      <QuickButton label="Reload" startIcon="sync" />
      <IconButton>Delete the row</IconButton>
    </>,
  )
  expect(screen.getByRole('button', { name: 'Reload' })).toBeTruthy()
  expect(screen.getByRole('button', { name: 'Delete the row' })).toBeTruthy()
})
