// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, within } from '@testing-library/react'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import {
  ChoicesField,
  DateTimeField,
  NumberField,
  RadioCardGroup,
  RadioGroup,
  Slider,
  WarningTextField,
} from './index.ts'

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
  expect(
    screen.getAllByRole('checkbox').map(({ tabIndex }) => tabIndex),
    'The Tab key leads to each',
  ).toEqual([0, 0, 0])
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

const programs = ['Mail', 'Music', 'Maps'].map((name) => ({ value: name.toLowerCase(), label: name }))
const Programs = ({ first = [], ...rest }: { first?: string[]; takesOthers?: boolean }) => {
  const [values, setValues] = useState(first)
  return <ChoicesField label="Programs" options={programs} values={values} onChange={setValues} {...rest} />
}
const chosen = () =>
  within(screen.getByRole('group', { name: 'Programs' }))
    .queryAllByRole('button')
    .map(({ textContent }) => textContent)

test('choices are found by typing, and each is listed once', () => {
  show(<Programs first={['mail']} />)
  const field = screen.getByRole('combobox', { name: 'Programs' })
  act(() => field.focus())
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual(['Music', 'Maps'])
  fireEvent.change(field, { target: { value: 'ma' } })
  fireEvent.click(screen.getByRole('option', { name: 'Maps' }))
  expect([chosen(), (field as HTMLInputElement).value]).toEqual([['Mail', 'Maps'], ''])
})

test.each([
  ['Enter', true, 'Doom ', ['Doom']],
  ['Enter', true, 'music', ['Music']],
  ['Enter', false, 'Doom', []],
  ['leaving the field', true, 'Doom', ['Doom']],
  ['leaving the field', false, 'MUSIC', ['Music']],
])(
  '%s takes a text that was typed (others than the listed: %s): "%s"',
  (way, takesOthers, text, expected) => {
    show(<Programs takesOthers={takesOthers} />)
    const field = screen.getByRole('combobox', { name: 'Programs' })
    act(() => field.focus())
    fireEvent.change(field, { target: { value: text } })
    if (way === 'Enter') fireEvent.keyDown(field, { key: 'Enter' })
    else act(() => field.blur())
    expect(chosen()).toEqual(expected)
  },
)

test('a choice is taken out by a press, and its neighbour has the keyboard then', () => {
  show(<Programs first={['mail', 'Doom', 'maps']} />)
  const focused = () => document.activeElement?.textContent
  fireEvent.click(screen.getByRole('button', { name: 'Doom' }))
  expect([chosen(), focused()]).toEqual([['Mail', 'Maps'], 'Maps'])
  fireEvent.click(screen.getByRole('button', { name: 'Maps' }))
  expect([chosen(), focused()]).toEqual([['Mail'], 'Mail'])
  fireEvent.click(screen.getByRole('button', { name: 'Mail' }))
  expect([chosen(), document.activeElement?.getAttribute('role')]).toEqual([[], 'combobox'])
})

const Pixels = ({ onChange }: { onChange(value: number): void }) => {
  const [value, setValue] = useState(20)
  const change = (next: number) => {
    setValue(next)
    onChange(next)
  }
  return <NumberField label="Pixels" min={0} max={100} value={value} onChange={change} />
}

test('a number is told while it is typed, within its limits', () => {
  const onChange = vi.fn()
  show(<Pixels onChange={onChange} />)
  const field = screen.getByRole<HTMLInputElement>('spinbutton', { name: 'Pixels' })
  const type = (text: string) => {
    fireEvent.change(field, { target: { value: text } })
    return [field.value, onChange.mock.lastCall?.[0]]
  }
  expect([type('3'), type('300'), type(''), type('-5')]).toEqual([
    ['3', 3],
    ['300', 100],
    ['', 0],
    ['-5', 0],
  ])
  fireEvent.blur(field)
  expect(field.value).toBe('0')
})

test('one word of a few is chosen', () => {
  const onChange = vi.fn()
  const options = ['Left', 'Right'].map((side) => ({ value: side, label: side }))
  show(<RadioGroup label="Side" options={options} value="Left" onChange={onChange} />)
  const group = within(screen.getByRole('radiogroup', { name: 'Side' }))
  expect(group.getByRole<HTMLInputElement>('radio', { name: 'Left' }).checked).toBe(true)
  fireEvent.click(group.getByRole('radio', { name: 'Right' }))
  expect(onChange).toHaveBeenCalledWith('Right')
})

test('a moment is changed part by part', () => {
  const onChange = vi.fn()
  show(<DateTimeField label="Ends" value={new Date('2030-03-05T14:30:00')} onChange={onChange} />)
  const day = screen.getByRole('spinbutton', { name: /^day/ })
  act(() => day.focus())
  fireEvent.keyDown(day, { key: 'ArrowUp' })
  expect(onChange).toHaveBeenCalledWith(new Date('2030-03-06T14:30:00'))
})
