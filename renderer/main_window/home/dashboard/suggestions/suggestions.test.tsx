// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { FakeBridge } from '#renderer/testing'
import { interestIds } from '#shared/devices'
import { i18n } from '#shared/localization'
import type { WorkspaceCard } from '../launch/workspace-card.ts'
import { pageAt, suggestionsFrom } from './pages.ts'
import { getAllWorkspacePrompts, getFullPromptCatalog } from './prompt-catalogue.ts'
import { SuggestionRotator } from './suggestion-rotator.tsx'

const cards = (count: number): WorkspaceCard[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `${index + 1}`,
    icon: 'mail',
    mode: 'generate',
    titleKey: `Card ${index + 1}`,
  }))
const idsOf = (list: readonly WorkspaceCard[]) => list.map(({ id }) => id).join()

beforeEach(() => void Object.assign(window, { norvanta: new FakeBridge() }))
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('every page is full, the last one too', () => {
  const pages = (count: number) => [0, 1, 2, 3].map((turn) => idsOf(pageAt(cards(count), turn)))
  expect(pages(10)).toEqual(['1,2,3,4', '5,6,7,8', '7,8,9,10', '1,2,3,4'])
  expect(pages(3)).toEqual(['1,2,3', '1,2,3', '1,2,3', '1,2,3'])
  const [, second, third] = cards(3)
  expect(idsOf(suggestionsFrom([third, second] as WorkspaceCard[], cards(10)))).toBe('3,2,1,4')
})

test('what serves the interests comes first, and everything has its texts', () => {
  expect(idsOf(getAllWorkspacePrompts(['game_play']).create)).toMatch(/^gp_bio,gp_recap,draftEmail,/)
  expect(idsOf(getAllWorkspacePrompts([]).automate)).not.toContain('_')
  for (const interests of [[], ...interestIds.map((id) => [id])]) {
    const { create, automate } = getFullPromptCatalog(interests)
    for (const list of [create, automate]) expect(new Set(list.map(({ id }) => id)).size).toBe(list.length)
    for (const { titleKey, promptKey = titleKey } of [...create, ...automate])
      expect([titleKey, promptKey].filter((key) => !i18n.exists(key))).toEqual([])
  }
})

test('others are suggested after a while, but not while somebody is about to choose', () => {
  vi.useFakeTimers()
  show(
    <SuggestionRotator
      pool={cards(8)}
      catalog={cards(8)}
      sectionLabel="Create"
      accent="red"
      onLaunch={() => {}}
    />,
  )
  const group = screen.getByRole('group')
  const pass = (time: number) => {
    for (let passed = 0; passed < time; passed += 250) act(() => vi.advanceTimersByTime(250))
  }
  pass(9250)
  within(group).getByText('Card 5')
  // The page has appeared under a pointer that rests there.
  fireEvent.pointerOver(within(group).getByText('Card 5'), { relatedTarget: group.parentElement })
  pass(20_000)
  fireEvent.pointerLeave(group)
  pass(8750)
  within(group).getByText('Card 5')
  pass(500)
  within(group).getByText('Card 1')
  act(() => within(group).getByText('Card 1').closest('button')?.focus())
  pass(20_000)
  within(group).getByText('Card 1')
})

test('everything can be chosen from a dialog, which closes then', async () => {
  const launched = vi.fn()
  show(
    <SuggestionRotator
      pool={cards(4)}
      catalog={cards(6)}
      sectionLabel="Create"
      accent="red"
      onLaunch={launched}
    />,
  )
  fireEvent.click(screen.getByRole('button', { name: 'View more' }))
  const dialog = await screen.findByRole('dialog', undefined, { timeout: 30_000 })
  fireEvent.click(within(dialog).getByRole('button', { name: 'Card 6' }))
  expect(launched).toHaveBeenCalledWith(expect.objectContaining({ id: '6' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})
