/**
 * Runs in a world of its own in every document and does what the framework does around a page: it tells the
 * title, hands links of other schemes to the application, moves the window by its drag regions, asks about
 * keys, tells what of a see-through page can be seen, and keeps the browser's own shortcuts away.
 */
import { type HelperMessage, helperPath, type KeyInput, type MenuPlace } from '../wire/helper.ts'
import { followPainted } from './painted.ts'

declare global {
  var norvantaHelper: (text: string) => void
  var norvantaAskKeys: (wanted: boolean) => void
  var norvantaTellPainted: () => void
}

const isTop = window === window.top
const tell = globalThis.norvantaHelper
const say = (message: HelperMessage) => tell(JSON.stringify(message))

let asksKeys = false
globalThis.norvantaAskKeys = (wanted) => {
  asksKeys = wanted
}

globalThis.norvantaTellPainted = () => followPainted((areas) => say({ type: 'painted', areas }))

const watchTitle = () => {
  let told: string | undefined
  const read = () => {
    if (document.title === told) return
    told = document.title
    say({ type: 'title', title: told })
  }
  read()
  if (document.head)
    new MutationObserver(read).observe(document.head, { childList: true, characterData: true, subtree: true })
}

const loadable = new Set([
  'http:',
  'https:',
  'file:',
  'data:',
  'blob:',
  'about:',
  'javascript:',
  'chrome-error:',
])

const catchLinks = () => {
  if (!('navigation' in window)) return
  window.navigation.addEventListener('navigate', (event) => {
    const { url } = event.destination
    if (!URL.canParse(url) || loadable.has(new URL(url).protocol)) return
    event.preventDefault()
    say({ type: 'leave', url })
  })
}

/** The nearest element that says anything about dragging decides. */
const isDragRegion = (target: EventTarget | null): boolean => {
  for (let element = target instanceof Element ? target : null; element; element = element.parentElement) {
    const region = getComputedStyle(element).getPropertyValue('app-region')
    if (region === 'drag') return true
    if (region === 'no-drag') return false
  }
  return false
}

const followDragRegions = () => {
  window.addEventListener(
    'mousedown',
    (event) => {
      if (event.button !== 0 || !isDragRegion(event.target)) return
      event.preventDefault()
      event.stopImmediatePropagation()
      say(event.detail === 2 ? { type: 'maximize' } : { type: 'move', x: event.screenX, y: event.screenY })
    },
    true,
  )
}

const mediaTypes: Readonly<Record<string, MenuPlace['mediaType']>> = {
  IMG: 'image',
  AUDIO: 'audio',
  VIDEO: 'video',
}

const placeOf = ({ clientX, clientY, target }: MouseEvent): MenuPlace => {
  const element = target instanceof Element ? target : null
  const link = element?.closest('a')
  const mediaType = mediaTypes[element?.tagName ?? ''] ?? 'none'
  return {
    x: clientX,
    y: clientY,
    linkURL: link?.href ?? '',
    linkText: link?.textContent ?? '',
    srcURL: mediaType === 'none' ? '' : (element as HTMLMediaElement | HTMLImageElement).currentSrc,
    mediaType,
    selectionText: getSelection()?.toString() ?? '',
    isEditable:
      element instanceof HTMLInputElement ||
      element instanceof HTMLTextAreaElement ||
      (element instanceof HTMLElement && element.isContentEditable),
  }
}

/** The browser's own menu has no place in an application; a page that shows one of its own goes first. */
const replaceContextMenu = () => {
  window.addEventListener('contextmenu', (event) => {
    if (event.defaultPrevented) return
    event.preventDefault()
    say({ type: 'context-menu', place: placeOf(event) })
  })
}

const withControl = new Set('nwptfghjuosdr0=-+'.split(''))
const withControlAndShift = new Set('nwtijcmobra'.split(''))
const alone = new Set(['F1', 'F3', 'F5', 'F6', 'F7', 'F10', 'F11', 'F12'])

const isBrowserShortcut = ({ ctrlKey, shiftKey, altKey, key }: KeyboardEvent): boolean => {
  if (altKey) return !ctrlKey && ['ArrowLeft', 'ArrowRight', 'Home'].includes(key)
  if (ctrlKey) return (shiftKey ? withControlAndShift : withControl).has(key.toLowerCase()) || key === 'F4'
  return alone.has(key) || (shiftKey && key === 'Escape')
}

const modifiersOf = (event: KeyboardEvent): string[] =>
  Object.entries({
    shift: event.shiftKey,
    control: event.ctrlKey,
    alt: event.altKey,
    meta: event.metaKey,
    capslock: event.getModifierState('CapsLock'),
    numlock: event.getModifierState('NumLock'),
    isautorepeat: event.repeat,
  }).flatMap(([name, isOn]) => (isOn ? [name] : []))

/** Waits for the application's answer: true when the page must not see the key. */
const isTaken = (event: KeyboardEvent): boolean => {
  const input: KeyInput = {
    type: event.type === 'keydown' ? 'keyDown' : 'keyUp',
    key: event.key,
    code: event.code,
    isAutoRepeat: event.repeat,
    isComposing: event.isComposing,
    shift: event.shiftKey,
    control: event.ctrlKey,
    alt: event.altKey,
    meta: event.metaKey,
    location: event.location,
    modifiers: modifiersOf(event),
  }
  try {
    const request = new XMLHttpRequest()
    request.open('POST', helperPath, false)
    request.send(JSON.stringify(input))
    return request.responseText === 'taken'
  } catch {
    return false
  }
}

const followKeys = () => {
  const ask = (event: KeyboardEvent) => {
    if (!asksKeys || !isTaken(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('keydown', ask, true)
  window.addEventListener('keyup', ask, true)
  // The page's own shortcuts come first.
  window.addEventListener('keydown', (event) => {
    if (isBrowserShortcut(event)) event.preventDefault()
  })
}

catchLinks()
followKeys()
replaceContextMenu()
if (isTop) {
  followDragRegions()
  say({ type: 'ready' })
  document.addEventListener('DOMContentLoaded', watchTitle)
}
