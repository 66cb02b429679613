import type { PageElement, PageTools } from '#shared/browser'
import { cleaned, visibleText } from './text.ts'

const MOST_ELEMENTS = 500
const MOST_NAME = 200

const interactive = [
  'a[href]',
  'button',
  'input:not([type="hidden"])',
  'select',
  'textarea',
  'summary',
  '[contenteditable=""]',
  '[contenteditable="true"]',
  ...[
    'button',
    'link',
    'checkbox',
    'radio',
    'switch',
    'tab',
    'menuitem',
    'option',
    'textbox',
    'combobox',
  ].map((role) => `[role="${role}"]`),
].join(',')

const rolesOfTags: Readonly<Record<string, string>> = {
  A: 'link',
  BUTTON: 'button',
  SUMMARY: 'button',
  SELECT: 'combobox',
}
const rolesOfFields: Readonly<Record<string, string>> = {
  checkbox: 'checkbox',
  radio: 'radio',
  range: 'slider',
  button: 'button',
  submit: 'button',
  reset: 'button',
  image: 'button',
}

const typeOf = (element: Element): string => (element instanceof HTMLInputElement ? element.type : '')

const roleOf = (element: Element): string =>
  element.getAttribute('role') || rolesOfTags[element.tagName] || rolesOfFields[typeOf(element)] || 'textbox'

const nameOf = (element: HTMLInputElement): string => {
  const labelledBy = element.getAttribute('aria-labelledby')?.split(/\s+/) ?? []
  const names = [
    () => labelledBy.map((id) => document.getElementById(id)?.textContent ?? '').join(' '),
    () => element.getAttribute('aria-label') ?? '',
    () => Array.from(element.labels ?? [], visibleText).join(' '),
    () => (rolesOfFields[typeOf(element)] === 'button' ? element.value : ''),
    // What a person has chosen or written is the value, not the name.
    () => (element.matches('select, textarea') ? '' : visibleText(element)),
    () => element.querySelector('img[alt]')?.getAttribute('alt') ?? '',
    () => element.placeholder || element.title || element.name || '',
  ]
  for (const name of names) {
    const text = cleaned(name())
    if (text) return text.slice(0, MOST_NAME)
  }
  return ''
}

const shownValue = (element: HTMLInputElement): string | undefined => {
  const type = typeOf(element)
  if (type === 'password' || rolesOfFields[type] === 'button') return undefined
  if (type === 'checkbox' || type === 'radio') return String(element.checked)
  return element.matches('input, select, textarea') ? element.value.slice(0, MOST_NAME) : undefined
}

/** Leads from the nearest element with an id of its own to this one. */
const selectorOf = (element: Element): string => {
  const byId = element.id && `#${CSS.escape(element.id)}`
  if (byId && document.querySelectorAll(byId).length === 1) return byId
  const { parentElement: parent, tagName } = element
  if (!parent) return tagName.toLowerCase()
  return `${selectorOf(parent)} > :nth-child(${[...parent.children].indexOf(element) + 1})`
}

const isSeen = (element: Element): boolean =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility !== 'hidden'

export const readElements: PageTools['readElements'] = () =>
  [...document.querySelectorAll<HTMLInputElement>(interactive)]
    .filter(isSeen)
    .slice(0, MOST_ELEMENTS)
    .map((element): PageElement => {
      const value = shownValue(element)
      return {
        selector: selectorOf(element),
        role: roleOf(element),
        name: nameOf(element),
        ...(value !== undefined && { value }),
      }
    })
