// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import { ActionList, type ActionListItem } from './index.ts'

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
