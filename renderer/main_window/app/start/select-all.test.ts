// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { keepSelectAllToTexts } from './select-all.ts'

test('only a field has all of its text selected', () => {
  keepSelectAllToTexts()
  const press = (element: Element, key = 'a') =>
    element.dispatchEvent(
      new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true, cancelable: true }),
    )
  document.body.innerHTML = '<p>Words</p><textarea></textarea>'
  const [words, field] = document.body.children as unknown as [Element, Element]
  expect([press(words), press(field), press(words, 'c')]).toEqual([false, true, true])
})
