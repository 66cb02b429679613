/** What pops up beside its button. The sidebar's entries each have the Tab key's way already. */
const floatingList = '[data-placement] :is([role=menu], [role=listbox])'
const entries = ':is([role^=menuitem], [role=option]):not([aria-disabled=true])'
const chosen = ':is([aria-checked=true], [aria-selected=true])'

/** Tab goes once round from where the list opened, and then back to its button. */
const goThroughList = (event: KeyboardEvent, target: HTMLElement): boolean => {
  const list = target.closest(floatingList)
  const all = [...(list?.querySelectorAll<HTMLElement>(entries) ?? [])]
  const index = all.indexOf(target)
  if (index < 0) return false
  const first = Math.max(
    0,
    all.findIndex((entry) => entry.matches(chosen)),
  )
  const isAtEnd = event.shiftKey ? index === first : (index + 1) % all.length === first
  // Above the list may stand something else.
  if (isAtEnd && event.shiftKey) return false
  if (isAtEnd)
    target.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  else all[(index + (event.shiftKey ? all.length - 1 : 1)) % all.length]?.focus()
  return true
}

/** Enter does what Space does. Tab leads to one choice of several only, so that Enter goes on to the next of them. */
const choose = (target: Element): boolean => {
  if (!(target instanceof HTMLInputElement) || !['checkbox', 'radio'].includes(target.type)) return false
  const group = target.type === 'radio' && target.checked ? target.closest('[role=radiogroup]') : null
  const all = [...(group?.querySelectorAll<HTMLInputElement>('input[type=radio]:not(:disabled)') ?? [])]
  const next = all[(all.indexOf(target) + 1) % all.length] ?? target
  next.focus()
  next.click()
  return true
}

/**
 * Some people have a switch for Tab and one for Enter, and no other key: these lead to every choice. Whoever chose with
 * another key or the mouse may press Enter to agree, and must not get something else by that.
 */
export const openChoicesToTwoKeys = (): void => {
  let isByTab = false
  const forget = () => {
    isByTab = false
  }
  const press = (event: KeyboardEvent) => {
    const { key, target, altKey, ctrlKey, metaKey, repeat } = event
    const wasByTab = isByTab
    isByTab = key === 'Tab' || (repeat && wasByTab)
    if (altKey || ctrlKey || metaKey || !(target instanceof HTMLElement)) return
    const hasChosen = key === 'Enter' && wasByTab && !repeat && choose(target)
    isByTab ||= hasChosen
    if (!hasChosen && !(key === 'Tab' && goThroughList(event, target))) return
    event.preventDefault()
    event.stopPropagation()
  }
  window.addEventListener('keydown', press, true)
  window.addEventListener('pointerdown', forget, true)
}
