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
import { SuggestionSections } from './suggestion-sections.tsx'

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

test('whoever comes back finds other suggestions, and these stay for as long as they look at them', () => {
  vi.useFakeTimers()
  const titles = () => screen.getAllByRole('group').map(({ textContent }) => textContent)
  const look = () => {
    const page = show(<SuggestionSections interests={[]} />)
    const first = titles()
    act(() => vi.advanceTimersByTime(60_000))
    page.update(<SuggestionSections interests={[]} />)
    expect(titles()).toEqual(first)
    cleanup()
    return first
  }
  const [first, second] = [look(), look()]
  for (const [index, title] of first.entries()) expect(second[index]).not.toBe(title)
})

test('everything can be chosen from a dialog, which closes then', async () => {
  const launched = vi.fn()
  show(
    <SuggestionRotator
      pool={cards(4)}
      catalog={cards(6)}
      turn={0}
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
