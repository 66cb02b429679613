// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import { EditableTextSettingsRow, SliderSettingsRow, SwitchSettingsRow, TextSettingsRow } from './index.ts'

afterEach(cleanup)

const definition = { id: 'volume', labelKey: 'Volume' }

test.each([undefined, null, false])('a switch without a value is off, and turns on (%s)', (value) => {
  const onChange = vi.fn()
  show(<SwitchSettingsRow definition={definition} value={value} onChange={onChange} />)
  const control = screen.getByRole<HTMLInputElement>('switch', { name: 'Volume' })
  expect(control.checked).toBe(false)
  fireEvent.click(control)
  expect(onChange.mock.calls).toEqual([[true, true]])
})

test.each([TextSettingsRow, EditableTextSettingsRow])(
  'a text is reported with every letter, and once more when its field is left',
  (Row) => {
    const onChange = vi.fn()
    const { update } = show(<Row definition={definition} onChange={onChange} />)
    const field = screen.getByRole('textbox', { name: 'Volume' })
    fireEvent.change(field, { target: { value: 'a' } })
    update(<Row definition={definition} value="a" onChange={onChange} />)
    fireEvent.blur(field)
    fireEvent.blur(field)
    expect(onChange.mock.calls).toEqual([
      ['a', false],
      ['a', true],
      ['a', true],
    ])
  },
)

test('a slider shows and reports values as they are stored', () => {
  const onChange = vi.fn()
  const config = {
    step: 0.5,
    transformValue: (value: number) => value * 100,
    transformOutput: (position: number) => position / 100,
  }
  const row = (formatLabel?: (position: number) => string) => (
    <SliderSettingsRow
      definition={definition}
      value={0.405}
      onChange={onChange}
      config={{ ...config, formatLabel }}
    />
  )
  const { update } = show(row())
  screen.getByText('40.5%')
  const slider = screen.getByRole<HTMLInputElement>('slider')
  fireEvent.input(slider, { target: { value: '60' } })
  slider.value = '60'
  slider.dispatchEvent(new Event('change', { bubbles: true }))
  expect(onChange.mock.calls).toEqual([
    [0.6, false],
    [0.6, true],
  ])
  update(row((position) => `${position} of 100`))
  screen.getByText('41 of 100')
})

test('a slider without a value starts at its lower end', () => {
  show(<SliderSettingsRow definition={definition} onChange={() => {}} />)
  screen.getByText('0%')
})
