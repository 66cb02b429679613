// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import { fuzzySearch } from './fuzzy-search.ts'
import { SearchAutocomplete } from './index.ts'

afterEach(cleanup)

const things = ['Desk', 'Lamp', 'Laptop']
const field = () => screen.getByRole<HTMLInputElement>('combobox')
const type = (value: string) => fireEvent.change(field(), { target: { value } })
const press = (...keys: string[]) => {
  for (const key of keys) fireEvent.keyDown(field(), { key })
}
const offered = () => screen.queryAllByRole('option').map(({ textContent }) => textContent)

test.each([
  ['lap', ['Laptop', 'Lamp']],
  ['LAMP', ['Lamp']],
  ['', things],
  ['ks', []],
  ['p', ['Lamp', 'Laptop']],
])('“%s” finds what holds its letters in order, the closest first', (needle, found) => {
  expect(fuzzySearch(things, needle)).toEqual(found)
})

test('an exact match comes before closer letters elsewhere', () => {
  expect(fuzzySearch(['abc', 'ab', 'xab'], 'ab')).toEqual(['ab', 'abc', 'xab'])
})

test('offers the typed text, what it could mean, or what the caller finds', () => {
  const onChange = vi.fn()
  const { update } = show(<SearchAutocomplete searchHaystack={things} onChange={onChange} />)
  type(' lap ')
  expect(offered()).toEqual(['lap', 'Laptop', 'Lamp'])
  update(<SearchAutocomplete searchHaystack={things} onChange={onChange} showOptionsOnInput={false} />)
  type(' ')
  expect(offered()).toEqual([])
  const customFilterOptions = vi.fn(() => ['Desk'])
  update(
    <SearchAutocomplete
      searchHaystack={things}
      onChange={onChange}
      customFilterOptions={customFilterOptions}
    />,
  )
  type('zz')
  expect(offered()).toEqual(['Desk'])
  expect(customFilterOptions).toHaveBeenLastCalledWith(things, { inputValue: 'zz' })
})

test('what the arrow keys have reached is chosen when the field is left; what was pointed at is not', () => {
  const onChange = vi.fn()
  show(<SearchAutocomplete searchHaystack={things} onChange={onChange} freeSolo={false} />)
  type('la')
  fireEvent.mouseOver(screen.getByRole('option', { name: 'Laptop' }))
  fireEvent.blur(field())
  expect([onChange.mock.calls, field().value]).toEqual([[], ''])

  type('lap')
  press('ArrowDown', 'ArrowDown')
  expect(field().value).toBe('Laptop')
  expect(field().value.slice(field().selectionStart ?? 0, field().selectionEnd ?? 0)).toBe('top')
  fireEvent.blur(field())
  expect(onChange.mock.calls).toEqual([['Laptop']])
})

test.each([
  ['des', 'Desk'],
  ['lamp', 'Lamp'],
  ['la', undefined],
])('"%s" and Enter choose %s', (text, chosen) => {
  const onChange = vi.fn()
  show(
    <SearchAutocomplete
      searchHaystack={[...things, 'Lamps']}
      onChange={onChange}
      freeSolo={false}
      includeInputInList={false}
    />,
  )
  type(text)
  press('Enter')
  expect(onChange.mock.calls).toEqual(chosen ? [[chosen]] : [])
})

test('Tab leads to the button that empties the field, and the text stays until both are left', () => {
  show(<SearchAutocomplete searchHaystack={things} onChange={() => {}} freeSolo={false} />)
  field().focus()
  type('la')
  const clear = screen.getByRole('button', { name: 'Clear' })
  act(() => clear.focus())
  expect([field().value, document.activeElement]).toEqual(['la', clear])
  act(() => clear.blur())
  expect(field().value).toBe('')
})

test('Escape empties the field, and only then belongs to the dialog around', () => {
  const [onChange, outside] = [vi.fn(), vi.fn()]
  const dialog = (value: string | null) => (
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a dialog
    <div onKeyDown={outside}>
      <SearchAutocomplete searchHaystack={things} value={value} onChange={onChange} />
    </div>
  )
  const { update } = show(dialog('Desk'))
  press('Escape')
  expect([field().value, onChange.mock.calls, outside.mock.calls.length]).toEqual(['', [[null]], 0])
  update(dialog(null))
  press('Escape')
  expect(outside).toHaveBeenCalledTimes(1)
})

test('a text of its own stays only where that is allowed', () => {
  const onChange = vi.fn()
  const { update } = show(<SearchAutocomplete searchHaystack={things} onChange={onChange} />)
  type('Sofa')
  fireEvent.blur(field())
  expect(onChange.mock.calls).toEqual([['Sofa']])
  update(<SearchAutocomplete searchHaystack={things} value="Desk" onChange={onChange} freeSolo={false} />)
  type('Sofa')
  fireEvent.blur(field())
  expect([field().value, onChange.mock.calls.length]).toEqual(['Desk', 1])
})
