// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import { show } from '../testing/show.tsx'
import { ActionList, type ActionListItem, GrowingList, PagedList } from './index.ts'

afterEach(cleanup)

const items = ['a', 'b', 'c'].map((id): ActionListItem => ({ id, label: id }))

test('rows are selected only when somebody keeps the selection, in the order of their ticks', () => {
  const onSelectionChange = vi.fn()
  const { update } = show(<ActionList items={items} selectedIds={['c']} />)
  expect(screen.queryByRole('checkbox')).toBeNull()

  update(<ActionList items={items} selectedIds={['c', 'b']} onSelectionChange={onSelectionChange} />)
  fireEvent.click(screen.getByRole('checkbox', { name: 'a' }))
  fireEvent.click(screen.getByRole('checkbox', { name: 'c' }))
  expect(onSelectionChange.mock.calls).toEqual([[['c', 'b', 'a']], [['b']]])
})

test('an action of a row runs alone, and a disabled row runs nothing', () => {
  const [open, remove, change] = [vi.fn(), vi.fn(), vi.fn()]
  const item = { ...items[0], id: 'a', label: 'Report', onClick: open }
  const actions = [{ icon: 'delete', label: 'Remove', onClick: remove }] as const
  const list = (disabled: boolean) => (
    <ActionList items={[{ ...item, actions, disabled }]} selectedIds={['a']} onSelectionChange={change} />
  )
  const { update } = show(list(false))
  fireEvent.click(screen.getByRole('button', { name: 'Remove' }))
  expect([open, remove].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  fireEvent.click(screen.getByRole('button', { name: 'Report' }))
  expect(open).toHaveBeenCalledTimes(1)

  update(list(true))
  const controls = [...screen.getAllByRole('button'), screen.getByRole('checkbox')]
  for (const control of controls) fireEvent.click(control)
  expect([open, remove, change].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 0])
  expect(screen.getByRole<HTMLInputElement>('checkbox').checked).toBe(true)
})

test('an empty list says so, and still takes the first entry', () => {
  const { update } = show(<ActionList items={[]} emptyText="Nothing yet" addLabel="Add" />)
  screen.getByText('Nothing yet')
  expect(screen.queryByRole('button')).toBeNull()
  update(<ActionList items={[]} addLabel="Add" onAdd={() => {}} />)
  screen.getByRole('button', { name: 'Add' })
})

test('a long list shows some of its entries, and whichever somebody wants to press by its name', () => {
  const main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  const entries = Array.from({ length: 250 }, (_, index) => `Plan ${index + 1}`)
  const list = (shown: readonly string[]) => (
    <div>
      {shown.map((name) => (
        <p key={name}>
          <button type="button">{name}</button>
        </p>
      ))}
    </div>
  )
  const names = () => screen.getAllByRole('button', { name: /^Plan/ }).map(({ textContent }) => textContent)
  const say = (...wanted: string[]) => act(() => main.emit('accessibility-missing-names', wanted))
  const paged = (shown: readonly string[]) => (
    <PagedList entries={shown} nameOf={(name) => name}>
      {list}
    </PagedList>
  )

  const { update, unmount } = show(paged(entries))
  fireEvent.click(screen.getByRole('button', { name: 'Next' }))
  expect(names()).toEqual(entries.slice(100, 200))
  say('plan-250', 'plan 250')
  expect(names()).toEqual(entries.slice(200))
  screen.getByText('201–250 of 250')
  update(paged(entries.slice(0, 120)))
  expect(names(), 'Others have been deleted').toEqual(entries.slice(100, 120))
  unmount()

  show(
    <GrowingList entries={entries} nameOf={(name) => name}>
      {list}
    </GrowingList>,
  )
  say('plan 230')
  expect(names()).toEqual([...entries.slice(0, 100), 'Plan 230'])
  fireEvent.click(screen.getByRole('button', { name: 'Show more' }))
  expect([names().length, document.activeElement?.textContent]).toEqual([201, 'Plan 101'])
  fireEvent.click(screen.getByRole('button', { name: 'Show more' }))
  expect(names()).toEqual(entries)
  expect(screen.queryByRole('button', { name: 'Show more' })).toBeNull()
})
