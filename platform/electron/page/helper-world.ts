/**
 * Runs in a world of its own in every document and does what the framework does around a page: it tells the
 * title, hands links of other schemes to the application, moves the window by its drag regions, asks about
 * keys, tells what of a see-through page can be seen, and keeps the browser's own shortcuts away.
 */
import {
  type HeldKey,
  type HelperMessage,
  helperPath,
  type KeyInput,
  type MenuPlace,
} from '../wire/helper.ts'
import { followPainted } from './painted.ts'

declare global {
  var norvantaHelper: (text: string) => void
  var norvantaAskKeys: (wanted: boolean) => void
  var norvantaPassKey: (code: string) => void
  var norvantaTellPainted: () => void
}

const isTop = window === window.top
const tell = globalThis.norvantaHelper
const say = (message: HelperMessage) => tell(JSON.stringify(message))

let asksKeys = false
globalThis.norvantaAskKeys = (wanted) => {
  asksKeys = wanted
}
/** Keys that come back from the application, which needn't see them again. */
const passingKeys: string[] = []
globalThis.norvantaPassKey = (code) => {
  passingKeys.push(code)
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

const iconsOf = (): string[] => {
  const links = [...document.querySelectorAll<HTMLLinkElement>('head link[rel~="icon" i]')]
  const named = links.map(({ href }) => href).filter(Boolean)
  const usual = location.protocol.startsWith('http') ? [new URL('/favicon.ico', location.href).href] : []
  return named.length > 0 ? named : usual
}

const watchIcons = () => {
  let told = '[]'
  const read = () => {
    const urls = iconsOf()
    if (JSON.stringify(urls) === told) return
    told = JSON.stringify(urls)
    say({ type: 'icons', urls })
  }
  read()
  if (document.head)
    new MutationObserver(read).observe(document.head, { childList: true, attributes: true, subtree: true })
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
      say(event.detail === 2 ? { type: 'maximize' } : { type: 'move', x: event.clientX, y: event.clientY })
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
  const isField = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement
  const isEditable = isField
    ? !element.readOnly && !element.disabled
    : element instanceof HTMLElement && element.isContentEditable
  return {
    x: clientX,
    y: clientY,
    linkURL: link?.href ?? '',
    linkText: link?.textContent ?? '',
    srcURL: mediaType === 'none' ? '' : (element as HTMLMediaElement | HTMLImageElement).currentSrc,
    mediaType,
    selectionText: getSelection()?.toString() ?? '',
    isEditable,
    editFlags: {
      canUndo: document.queryCommandEnabled('undo'),
      canRedo: document.queryCommandEnabled('redo'),
      canCut: isEditable && document.queryCommandEnabled('cut'),
      canCopy: document.queryCommandEnabled('copy'),
      // Nobody may look into the clipboard before something is pasted.
      canPaste: isEditable,
      canDelete: isEditable && document.queryCommandEnabled('delete'),
      canSelectAll: document.queryCommandEnabled('selectAll'),
      canEditRichly: element instanceof HTMLElement && element.isContentEditable,
    },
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

const inputOf = (event: KeyboardEvent): KeyInput => ({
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
})

/** Some pages may make no requests, and no frame that belongs to nobody can. */
let mayAsk = true

/** Waits for the application's answer: true when the page must not see the key. */
const isTaken = (input: KeyInput): boolean => {
  if (!mayAsk) return false
  try {
    const request = new XMLHttpRequest()
    request.open('POST', helperPath, false)
    request.send(JSON.stringify(input))
    return request.responseText === 'taken'
  } catch {
    mayAsk = false
    return false
  }
}

const isShortcut = ({ control, alt, meta, key }: KeyInput): boolean =>
  /^F\d+$/.test(key) || ((control || alt || meta) && !['Control', 'Alt', 'Meta', 'Shift'].includes(key))

/** The page gets the key later, unless the application takes it. What types something doesn't wait. */
const hold = (held: HeldKey): boolean => {
  const { input } = held
  if (mayAsk || input.type === 'keyUp' || !isShortcut(input) || input.isComposing) return false
  const passing = passingKeys.indexOf(input.code)
  if (passing >= 0) {
    passingKeys.splice(passing, 1)
    return false
  }
  say({ type: 'key', ...held })
  return true
}

const followKeys = () => {
  const ask = (event: KeyboardEvent) => {
    if (!asksKeys) return
    const input = inputOf(event)
    if (!isTaken(input) && !hold({ input, keyCode: event.keyCode })) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('keydown', ask, true)
  window.addEventListener('keyup', ask, true)
  // A menu edits the page's text by a key that has no name, which is nobody else's business.
  window.addEventListener(
    'keypress',
    (event) => {
      if (!event.code && !event.key) event.stopImmediatePropagation()
    },
    true,
  )
  // The page's own shortcuts come first.
  window.addEventListener('keydown', (event) => {
    if (isBrowserShortcut(event)) event.preventDefault()
  })
}

catchLinks()
followKeys()
replaceContextMenu()
say({ type: 'ready' })
if (isTop) {
  followDragRegions()
  document.addEventListener('DOMContentLoaded', () => {
    watchTitle()
    watchIcons()
  })
}
