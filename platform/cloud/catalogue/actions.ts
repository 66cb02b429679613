import type { DevicePlatform, Macro, MacroEvent } from '#shared/devices'
import { stableId } from './stable-id.ts'
import type { ActionName, CatalogueTexts } from './texts.ts'

type Step = (isMac: boolean) => MacroEvent

const press =
  (...keys: string[]): Step =>
  () => ({ eventType: 'KeyPress', keys, holdTimeMilliseconds: 0 })
/** Lets go only when the system has had time to show its list of windows, which would stay open otherwise. */
const hold =
  (...keys: string[]): Step =>
  () => ({ eventType: 'KeyPress', keys, holdTimeMilliseconds: 200 })
/** The key that shortcuts begin with differs between the systems. */
const shortcut =
  (...keys: string[]): Step =>
  (isMac) => ({ eventType: 'KeyPress', keys: [isMac ? 'cmd' : 'ctrl', ...keys], holdTimeMilliseconds: 0 })
const either =
  (windows: Step, mac: Step): Step =>
  (isMac) =>
    isMac ? mac(isMac) : windows(isMac)
const scroll =
  (steps: number): Step =>
  () => ({ eventType: 'MouseMove', mouseMoveX: 0, mouseMoveY: 0, mouseMoveScroll: steps })

type PlainAction = Exclude<ActionName, 'sayHello' | 'thankYou'>

const steps: Readonly<Record<PlainAction, Step>> = {
  copy: shortcut('c'),
  cut: shortcut('x'),
  paste: shortcut('v'),
  undo: shortcut('z'),
  redo: either(shortcut('y'), shortcut('shift', 'z')),
  selectAll: shortcut('a'),
  save: shortcut('s'),
  find: shortcut('f'),
  print: shortcut('p'),
  switchWindow: either(hold('alt', 'tab'), hold('cmd', 'tab')),
  deleteWord: either(press('ctrl', 'backspace'), press('alt', 'backspace')),
  newLine: press('enter'),
  escape: press('escape'),
  arrowUp: press('up'),
  arrowDown: press('down'),
  arrowLeft: press('left'),
  arrowRight: press('right'),
  click: press('mouse_left'),
  bold: shortcut('b'),
  italic: shortcut('i'),
  underline: shortcut('u'),
  newTab: shortcut('t'),
  closeTab: shortcut('w'),
  reopenTab: shortcut('shift', 't'),
  nextTab: press('ctrl', 'tab'),
  previousTab: press('ctrl', 'shift', 'tab'),
  back: either(press('alt', 'left'), press('cmd', 'left')),
  forward: either(press('alt', 'right'), press('cmd', 'right')),
  refresh: shortcut('r'),
  addressBar: shortcut('l'),
  scrollDown: scroll(5),
  scrollUp: scroll(-5),
  pageDown: press('pagedown'),
  pageUp: press('pageup'),
  toStart: either(press('ctrl', 'home'), press('cmd', 'up')),
  toEnd: either(press('ctrl', 'end'), press('cmd', 'down')),
  nextField: press('tab'),
  newMessage: shortcut('n'),
  reply: shortcut('r'),
  replyAll: shortcut('shift', 'r'),
  playPause: press('space'),
  skipForward: press('right'),
  skipBack: press('left'),
  louder: press('up'),
  quieter: press('down'),
  stopAll: () => ({ eventType: 'StopOutputs' }),
}

/** A macro that does this in the programs of that system, with the phrases that people would say. */
export const macroFor = (
  action: PlainAction,
  texts: CatalogueTexts,
  platform: DevicePlatform,
  moreInputs: readonly string[] = [],
): Macro => {
  const { name, commands } = texts.actions[action]
  return {
    id: stableId('macro', action, platform, name),
    name,
    commands: [...commands, ...moreInputs],
    events: [steps[action](platform === 'MacOS')],
  }
}

/** A macro that types a text. */
export const typingMacro = (
  action: 'sayHello' | 'thankYou',
  texts: CatalogueTexts,
  typedPhrase: string,
): Macro => ({
  id: stableId('macro', action, texts.actions[action].name),
  ...texts.actions[action],
  commands: [...texts.actions[action].commands],
  events: [{ eventType: 'Type', typedPhrase }],
})

export type { PlainAction }
