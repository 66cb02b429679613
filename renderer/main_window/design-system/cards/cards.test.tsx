// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import { AccentPageBannerCard, ActionCard, ClickableActionCard, EmptyState } from './index.ts'

afterEach(cleanup)

test('a card is one button or link, and the actions on it are their own', () => {
  const [open, remove] = [vi.fn(), vi.fn()]
  const actions = (
    <button type="button" onClick={remove}>
      Remove
    </button>
  )
  const { update } = show(<ClickableActionCard title="Mail" onClick={open} actions={actions} />)
  fireEvent.click(screen.getByRole('button', { name: 'Remove' }))
  expect([open, remove].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  fireEvent.click(screen.getByRole('button', { name: 'Mail' }))
  expect(open).toHaveBeenCalledTimes(1)
  update(<ClickableActionCard title="Mail" href="#/mail" actionLabel="Open mail" />)
  expect(screen.getByRole('link', { name: 'Open mail' }).getAttribute('href')).toBe('#/mail')
})

test('an expander keeps its own state once it is there', () => {
  const card = (startExpanded: boolean) => (
    <ActionCard title="Profile" startExpanded={startExpanded}>
      Content
    </ActionCard>
  )
  const { update } = show(card(false))
  update(card(true))
  expect(screen.queryByText('Content')).toBeNull()
  fireEvent.click(screen.getByRole('button', { name: 'Profile', expanded: false }))
  screen.getByText('Content')
})

test.each([
  ['in a page', <EmptyState key="" title="Nothing yet" />, 3],
  ['as a page', <EmptyState key="" title="Nothing yet" fullHeight />, 1],
  ['where its place says so', <AccentPageBannerCard key="" title="Nothing yet" as="h2" />, 2],
])('an empty state %s has the fitting heading', (_, state, level) => {
  show(state)
  screen.getByRole('heading', { name: 'Nothing yet', level })
})
