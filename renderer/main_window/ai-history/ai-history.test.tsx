// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { FakeBridge, toldList } from '#renderer/testing'
import type { AiHistoryPage, AiHistoryQuery, AiHistorySessionSummary } from '#shared/ai-history'
import { subscribe } from '#shared/events'
import type { Project } from '#shared/projects'
import { historySignOut, useAiHistoryStore } from './ai-history-store.ts'
import { HistoryPage } from './list/list-page.tsx'
import { AiHistorySessionCard } from './session-card.tsx'
import { AiHistoryTitleEditor } from './title-editor.tsx'

const summary = (id: string, changes: Partial<AiHistorySessionSummary> = {}): AiHistorySessionSummary => ({
  id,
  title: id,
  source: 'inference',
  taskType: 'rewrite',
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  isComplete: true,
  favorite: false,
  messageCount: 2,
  preview: '',
  hasPlan: false,
  unread: false,
  ...changes,
})

/** Answers pages of a history of this length. */
let total = 0
let bridge: FakeBridge
const asked = vi.fn<(query: AiHistoryQuery) => void>()
const pageOf = ({ offset, limit }: AiHistoryQuery): AiHistoryPage => ({
  items: Array.from({ length: Math.min(limit, Math.max(0, total - offset)) }, (_, index) =>
    summary(`session ${offset + index}`),
  ),
  total,
  offset,
  limit,
})

beforeEach(() => {
  asked.mockReset()
  bridge = new FakeBridge({
    'ai-history-page': (query) => {
      asked(query)
      return pageOf(query)
    },
  })
  Object.assign(window, { norvanta: bridge })
  historySignOut.forget()
})
afterEach(cleanup)

test.each([
  [40, 40, [40, 20], 20],
  [0, 40, [40], 0],
])('a history of %d asked for page %d asks for %j and shows %d', async (length, offset, offsets, shown) => {
  total = length
  await useAiHistoryStore.getState().loadPage({ offset })
  expect(asked.mock.calls.map(([query]) => query.offset)).toEqual(offsets)
  expect(useAiHistoryStore.getState().items).toHaveLength(shown)
})

test('an answer that comes late doesn’t take the place of a newer one', async () => {
  const answers: (() => void)[] = []
  const late = (query: AiHistoryQuery) =>
    new Promise<AiHistoryPage>((resolve) => answers.push(() => resolve(pageOf(query))))
  Object.assign(window, { norvanta: new FakeBridge({ 'ai-history-page': late }) })
  const { loadPage } = useAiHistoryStore.getState()
  total = 30
  const loads = [loadPage({ query: 'a' }), loadPage({ query: 'ab', offset: 20 })]
  for (const answer of answers.reverse()) answer()
  await Promise.all(loads)
  expect(useAiHistoryStore.getState()).toMatchObject({ query: 'ab', offset: 20 })
})

test('whoever deletes something learns when it is still there', async () => {
  const alerts = vi.fn()
  const end = subscribe('alertError', alerts)
  vi.spyOn(console, 'error').mockReturnValueOnce()
  expect(await useAiHistoryStore.getState().deleteSession('1')).toBe(false)
  expect(alerts).toHaveBeenCalledWith({ message: expect.stringContaining('still in your AI history') })
  end()
})

test('the list asks for what was chosen, and follows every change', async () => {
  total = 3
  show(<HistoryPage />)
  await screen.findAllByRole('listitem')
  fireEvent.click(screen.getByRole('button', { name: 'Summarize' }))
  fireEvent.click(screen.getByRole('switch', { name: 'Favorites' }))
  const choice = { source: 'inference', taskType: 'summarize', favoritesOnly: true }
  expect(asked).toHaveBeenLastCalledWith({ offset: 0, limit: 20, query: '', ...choice })
  fireEvent.click(screen.getByRole('button', { name: 'All types' }))
  fireEvent.click(screen.getByRole('switch', { name: 'Favorites' }))
  expect(asked).toHaveBeenLastCalledWith({ offset: 0, limit: 20, query: '' })

  total = 0
  act(() => bridge.emit('ai-history-changed'))
  await screen.findByText('No AI History Yet')
})

test('a chat of a project is told apart by its name, as long as there is the project', async () => {
  const items = [summary('Spring', { projectId: 'thesis' }), summary('Autumn', { projectId: 'deleted' })]
  bridge = new FakeBridge({
    'ai-history-page': () => ({ items, total: 2, offset: 0, limit: 20 }),
    'projects-list': () => toldList([{ id: 'thesis', name: 'My thesis' } as Project]),
  })
  Object.assign(window, { norvanta: bridge })
  show(<HistoryPage />)
  await screen.findByText('My thesis')
  const [spring, autumn] = screen.getAllByRole('listitem').map(({ textContent }) => textContent)
  expect(spring).toMatch(/Spring.*My thesis/)
  expect(autumn).not.toContain('thesis')
})

test('the keyboard goes on beside a session that leaves the favourites, and before the last', async () => {
  let kept = ['a', 'b', 'c']
  const page = () => ({
    items: kept.map((id) => summary(id, { favorite: true })),
    total: kept.length,
    offset: 0,
    limit: 20,
  })
  bridge = new FakeBridge({
    'ai-history-page': page,
    'ai-history-favorite': (id) => {
      kept = kept.filter((one) => one !== id)
      bridge.emit('ai-history-changed')
    },
  })
  Object.assign(window, { norvanta: bridge })
  show(<HistoryPage />)
  fireEvent.click(await screen.findByRole('switch', { name: 'Favorites' }))
  const box = (await screen.findAllByRole('checkbox'))[0] as HTMLElement
  fireEvent.click(box)
  const clear = screen.getByRole('button', { name: 'Clear' })
  clear.focus()
  fireEvent.click(clear)
  await waitFor(() => expect(document.activeElement, 'The bar is gone with its button').toBe(box))

  const takeStar = async (id: string) => {
    const star = within(screen.getByText(id).closest('[role=listitem]') as HTMLElement).getByRole('button')
    star.focus()
    fireEvent.click(star)
    await waitFor(() =>
      expect([star.isConnected, document.activeElement === document.body]).toEqual([false, false]),
    )
    return document.activeElement?.closest('[role=listitem]')?.textContent?.[0]
  }
  expect([await takeStar('b'), await takeStar('c'), await takeStar('a')]).toEqual(['c', 'a', undefined])
})

test('the search stays while the list comes back that it had emptied', async () => {
  total = 3
  show(<HistoryPage />)
  const search = await screen.findByRole('searchbox')
  total = 0
  fireEvent.change(search, { target: { value: 'nothing has this' } })
  await screen.findByText('No results found for your search.')
  total = 3
  fireEvent.change(search, { target: { value: '' } })
  expect(search.isConnected, 'Somebody writes in it').toBe(true)
  await screen.findAllByRole('listitem')
})

test.each<[Partial<AiHistorySessionSummary>, boolean, string[]]>([
  [{ unread: true, isComplete: false }, true, ['Live']],
  [{ unread: true, hasPlan: true }, false, ['Plan', 'New']],
  [{ isComplete: false }, false, ['Interrupted']],
])('a session with %j, live: %s, is marked %j', (changes, isLive, marks) => {
  show(<AiHistorySessionCard session={summary('1', changes)} isLive={isLive} />)
  const shown = ['Plan', 'Live', 'New', 'Interrupted'].filter((mark) => screen.queryByText(mark))
  expect(shown).toEqual(marks)
})

test.each([
  ['  Report  ', 'Enter', undefined],
  ['   ', 'Enter', undefined],
  [' Final report ', 'Enter', 'Final report'],
  ['Final report', 'Escape', undefined],
  ['Final report', 'Tab', 'Final report'],
])('the title "Report" changed to "%s" and left with %s becomes %s', (text, key, renamed) => {
  const onRename = vi.fn()
  const onEnd = vi.fn()
  show(<AiHistoryTitleEditor title="Report" isEditing onRename={onRename} onEnd={onEnd} />)
  const field = screen.getByRole('textbox', { name: 'Conversation title' })
  fireEvent.change(field, { target: { value: text } })
  fireEvent.blur(field)
  expect(onEnd, 'while another program has the keyboard').not.toHaveBeenCalled()
  const isForButton = fireEvent.keyDown(field, { key })
  expect(isForButton, 'The button that led here gets the focus, and no press').toBe(key === 'Tab')
  field.blur()
  expect(onRename.mock.calls.flat()).toEqual(renamed === undefined ? [] : [renamed])
  expect(onEnd).toHaveBeenCalledOnce()
})
