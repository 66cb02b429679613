// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import { ActionRow, ExpandableCard, ImageActionRow, ImageLinkRow } from './index.ts'

afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

describe('a row', () => {
  test('leads to a page of its own window, and to web pages outside of it', () => {
    show(
      <>
        <ActionRow title="Inside" href="#/devices" />
        <ActionRow title="Outside" href="https://a.test" />
        <ActionRow title="Nowhere" href="https://a.test" disabled />
      </>,
    )
    const link = (name: string) => screen.getByRole<HTMLAnchorElement>('link', { name })
    expect(link('Inside').target).toBe('')
    expect(link('Outside').target).toBe('_blank')
    expect(link('Nowhere').hasAttribute('href')).toBe(false)
  })

  test('that is disabled does nothing', () => {
    const onClick = vi.fn()
    show(<ActionRow title="Go" onClick={onClick} disabled />)
    fireEvent.click(screen.getByRole('button'))
    expect(onClick).not.toHaveBeenCalled()
  })

  test('that does nothing at all is a mistake', () => {
    vi.spyOn(console, 'error').mockReturnValue()
    expect(() => show(<ActionRow title="Go" />)).toThrow('either an href or onClick')
  })

  test('with a picture waits until it is known what it does', () => {
    const { update } = show(<ImageActionRow title="Go" />)
    expect(screen.queryByText('Go')).toBeNull()
    update(<ImageActionRow title="Go" onClick={() => {}} />)
    screen.getByRole('button', { name: 'Go' })
  })
})

test('a type of device leads to the page that adds it, unless it has a page elsewhere', () => {
  const type = {
    deviceTypeId: '7',
    title: 'Lamp',
    shortDescription: '',
    iconUrl: 'day',
    darkModeIconUrl: 'night',
  }
  const { update, container } = show(<ImageLinkRow deviceType={type} />)
  const address = () => screen.getByRole('link').getAttribute('href')
  expect(address()).toBe('#/devices/new/7')
  expect(container.querySelector('img')?.getAttribute('src')).toBe('day')
  update(<ImageLinkRow deviceType={{ ...type, externalLink: 'https://a.test' }} />)
  expect(address()).toBe('https://a.test')
})

test('a card opens and closes by its header, and whenever its default changes', () => {
  const card = (defaultOpen: boolean, disabled = false) => (
    <ExpandableCard title="Computer" defaultOpen={defaultOpen} disabled={disabled}>
      Inside
    </ExpandableCard>
  )
  const { update } = show(card(true))
  const header = screen.getByRole('button', { name: 'Computer' })
  const isOpen = () => screen.queryByText('Inside') !== null

  fireEvent.click(header)
  expect([isOpen(), header.getAttribute('aria-expanded')]).toEqual([false, 'false'])
  update(card(false))
  update(card(true))
  expect(isOpen()).toBe(true)
  update(card(true, true))
  fireEvent.click(header)
  expect(isOpen()).toBe(true)
})
