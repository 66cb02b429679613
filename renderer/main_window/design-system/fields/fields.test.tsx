// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import { ChoicesField, RadioCardGroup, Slider, WarningTextField } from './index.ts'

afterEach(cleanup)

const options = ['a', 'b', 'c'].map((id) => ({ id, label: id }))

test('one card is chosen at a time, and pressing it again keeps it', () => {
  const onSelectionChange = vi.fn()
  show(<RadioCardGroup title="Voice" options={options} onSelectionChange={onSelectionChange} />)
  screen.getByRole('radiogroup', { name: 'Voice' })
  for (const name of ['a', 'b', 'b']) fireEvent.click(screen.getByRole('radio', { name }))
  expect(onSelectionChange.mock.calls).toEqual([[['a']], [['b']], [['b']]])
  expect(screen.getByRole('radio', { checked: true }).textContent).toBe('b')
})

test('several cards are kept in the order in which they were chosen', () => {
  const onSelectionChange = vi.fn()
  show(<RadioCardGroup multiSelect options={options} onSelectionChange={onSelectionChange} />)
  for (const name of ['a', 'b', 'c', 'a', 'a']) fireEvent.click(screen.getByRole('checkbox', { name }))
  expect(onSelectionChange.mock.calls.slice(-2)).toEqual([[['b', 'c']], [['b', 'c', 'a']]])
})

test('a choice that its caller does not take is not shown', () => {
  show(<RadioCardGroup options={options} selectedIds={['c']} />)
  fireEvent.click(screen.getByRole('radio', { name: 'a' }))
  expect(screen.getByRole('radio', { checked: true }).textContent).toBe('c')
})

test('the arrow keys go round the cards, and the group is entered at its first', () => {
  show(<RadioCardGroup options={options} defaultSelectedIds={['b']} />)
  const cards = screen.getAllByRole('radio')
  const press = (key: string) => {
    if (document.activeElement) fireEvent.keyDown(document.activeElement, { key })
    return document.activeElement?.textContent
  }
  act(() => cards[0]?.focus())
  expect(['ArrowUp', 'ArrowDown', 'ArrowRight', 'End', 'ArrowRight', 'ArrowLeft', 'Home'].map(press)).toEqual(
    ['c', 'a', 'b', 'c', 'a', 'c', 'a'],
  )
  press('ArrowDown')
  const tabStops = () => cards.filter(({ tabIndex }) => tabIndex === 0).map(({ textContent }) => textContent)
  expect(tabStops()).toEqual(['b'])
  act(() => cards[1]?.blur())
  expect(tabStops()).toEqual(['a'])
  expect(screen.getByRole('radio', { checked: true }).textContent).toBe('b')
})

test('a field is checked again when it is focused, and says what is wrong', () => {
  const onChange = vi.fn((event: { target: { value: string } }) => event.target.value)
  const field = { label: 'Name', value: 'x', onChange, helperTextSuccess: 'Fine' }
  const { update } = show(<WarningTextField {...field} hasError helperTextMessageOnError="Too short" />)
  const input = screen.getByRole('textbox', { name: 'Name' })
  fireEvent.focus(input)
  expect(onChange.mock.results.map(({ value }) => value)).toEqual(['x'])
  expect(input.getAttribute('aria-invalid')).toBe('true')
  expect(document.getElementById(input.getAttribute('aria-describedby') ?? '')?.textContent).toBe('Too short')
  update(<WarningTextField {...field} hasError />)
  screen.getByText('Fine')
})

test('a slider tells of its movements, and of the end of each', () => {
  const [move, commit] = [vi.fn(), vi.fn()]
  show(<Slider aria-label="Level" value={10} onChange={move} onChangeCommitted={commit} />)
  const slider = screen.getByRole<HTMLInputElement>('slider')
  fireEvent.input(slider, { target: { value: '30' } })
  expect([move.mock.calls, commit.mock.calls]).toEqual([[[30]], []])
  slider.value = '30'
  slider.dispatchEvent(new Event('change', { bubbles: true }))
  expect(commit.mock.calls).toEqual([[30]])
})

test('a choice is taken out by a press, and another one is added from the list', async () => {
  const onChange = vi.fn()
  const options = ['Mail', 'Music', 'Maps'].map((name) => ({ value: name.toLowerCase(), label: name }))
  show(
    <ChoicesField
      label="Programs"
      placeholder="Add"
      options={options}
      values={['mail']}
      onChange={onChange}
    />,
  )
  fireEvent.click(screen.getByRole('button', { name: /^Mail/ }))
  expect(onChange).toHaveBeenLastCalledWith([])
  expect(document.activeElement).toBe(screen.getByRole('group', { name: 'Programs' }))
  fireEvent.click(screen.getByRole('button', { name: 'Add' }))
  expect(screen.getAllByRole('menuitem').map(({ textContent }) => textContent)).toEqual(['Music', 'Maps'])
  fireEvent.click(screen.getByRole('menuitem', { name: 'Maps' }))
  expect(onChange).toHaveBeenLastCalledWith(['mail', 'maps'])
})
