import type { PageTools } from '#shared/browser'

/** Past what the page may have put in its way, so that pages which watch the value notice the change. */
const setValue = (element: Element, text: string): void => {
  const field = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(element), 'value')
  if (field?.set) field.set.call(element, text)
  else (element as HTMLInputElement).value = text
}

export const click: PageTools['click'] = (selector) => {
  const element = document.querySelector(selector)
  if (!element) return { success: false, error: 'not_found' }
  element.scrollIntoView({ block: 'center', inline: 'center' })
  // A drawing has no method of its own for it.
  if (element instanceof HTMLElement) element.click()
  else element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, composed: true }))
  return { success: true }
}

export const type: PageTools['type'] = (selector, text, submit) => {
  const element = document.querySelector<HTMLInputElement>(selector)
  if (!element) return { success: false, error: 'not_found' }
  element.focus()
  if (element.isContentEditable) element.textContent = text
  else setValue(element, text)
  for (const name of ['input', 'change']) element.dispatchEvent(new Event(name, { bubbles: true }))
  if (submit) pressEnter(element)
  return { success: true }
}

const pressEnter = (element: HTMLInputElement): void => {
  const press = (name: string): boolean =>
    element.dispatchEvent(
      new KeyboardEvent(name, { key: 'Enter', code: 'Enter', bubbles: true, cancelable: true }),
    )
  // A page that has taken the key has sent its form itself, and would do so twice.
  const isLeft = press('keydown')
  press('keyup')
  const form = element.form ?? element.closest('form')
  if (!isLeft || !form) return
  // A field may bear the name of the method.
  const { requestSubmit, submit } = HTMLFormElement.prototype
  if (requestSubmit) requestSubmit.call(form)
  else submit.call(form)
}
