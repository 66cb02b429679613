// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { afterEach, expect, test } from 'vitest'
import { ThemeContextLoader } from '../theme/theme-context-loader.tsx'
import { TinyButton, TinyValue } from './index.ts'

const show = (children: ReactNode) =>
  render(
    <MemoryRouter>
      <ThemeContextLoader>{children}</ThemeContextLoader>
    </MemoryRouter>,
  )
afterEach(cleanup)

test.each([
  [{ href: 'https://a.test', to: '/inside' }, 'https://a.test'],
  [{ to: '/inside' }, '/inside'],
])('with %o it leads to %s', (address, expected) => {
  show(<TinyButton title="Go" {...address} />)
  expect(screen.getByRole('link').getAttribute('href')).toBe(expected)
})

test('without an address it is a button that submits nothing', () => {
  show(<TinyButton title="Go" />)
  expect(screen.getByRole<HTMLButtonElement>('button').type).toBe('button')
})

test('a hidden label is still shown to the pointer, by the tooltip when there is one', () => {
  show(
    <>
      <TinyButton title="Plain" hideLabel icon="help" />
      <TinyButton title="Explained" hideLabel icon="help" tooltip="More about it" />
    </>,
  )
  expect(screen.getByRole('button', { name: 'Plain' }).title).toBe('Plain')
  expect(screen.getByRole('button', { name: 'Explained' }).title).toBe('')
})

test('nothing is a value, zero is one', () => {
  show(
    <>
      <TinyValue title="Runs" value={0} />
      <TinyValue title="Errors" value={null} />
    </>,
  )
  expect(screen.getByText('Runs').parentElement?.textContent).toBe('Runs0')
  expect(screen.getByText('Errors').parentElement?.textContent).toBe('Errors')
})
