/**
 * Wine has next to nothing of UI Automation, by which programs tell what is in their windows. This tells the same of
 * real ones, from what Windows itself knows of them.
 */
import koffi from 'koffi'
import { guid, startCom } from '#main/node/com'
import {
  automationOver,
  type Control,
  factoryOf,
} from '../../main/accessibilityWorker/windows/testing/automation.ts'

const AUTOMATION = 'e22ad333-b25f-460c-83d0-0581107395c9'
const user = koffi.load('user32.dll')
type Ask = (...values: (number | Buffer | null)[]) => number

const getRelated: Ask = user.func('intptr_t __stdcall GetWindow(intptr_t window, uint32_t which)')
const getKind: Ask = user.func('int __stdcall GetClassNameW(intptr_t window, void *text, int units)')
const getLong: Ask = user.func('intptr_t __stdcall GetWindowLongPtrW(intptr_t window, int which)')
const getArea: Ask = user.func('int __stdcall GetWindowRect(intptr_t window, void *out)')
const isVisible: Ask = user.func('int __stdcall IsWindowVisible(intptr_t window)')
const isEnabled: Ask = user.func('int __stdcall IsWindowEnabled(intptr_t window)')
const getThread: Ask = user.func('int __stdcall GetGUIThreadInfo(uint32_t thread, void *out)')
const ask: Ask = user.func(
  'intptr_t __stdcall SendMessageW(intptr_t window, uint32_t message, intptr_t first, void *second)',
)
const tell: Ask = user.func(
  'int __stdcall PostMessageW(intptr_t window, uint32_t message, intptr_t first, intptr_t second)',
)
const register: (kind: Buffer, object: bigint, place: number, use: number, out: Buffer) => number = koffi
  .load('ole32.dll')
  .func(
    'int32_t __stdcall CoRegisterClassObject(void *kind, void *object, uint32_t place, uint32_t use, void *out)',
  )

const [INSIDE, NEXT, STYLE] = [5, 2, -16]
const [TEXT, SELECTION, STATE, CLICK, CHARACTER, COMMAND] = [0x0d, 0xb0, 0xf0, 0xf5, 0x102, 0x112]
const OPEN_MENU = 0xf100
const LONGEST_TEXT = 4096
const CHECK_BOX = 3
const MENU = '#32768'
const [IN_THIS_PROCESS, FOR_MANY] = [1, 1]
const Type = { button: 50000, checkBox: 50002, edit: 50004, menu: 50009, menuItem: 50011, pane: 50033 }

const textFrom = (get: (text: Buffer) => number): string => {
  const text = Buffer.alloc(LONGEST_TEXT * 2)
  return text.toString('utf16le', 0, get(text) * 2)
}
const kindOf = (window: number): string => textFrom((text) => getKind(window, text, LONGEST_TEXT))
const textOf = (window: number): string => textFrom((text) => ask(window, TEXT, LONGEST_TEXT, text))

const areaOf = (window: number): readonly number[] => {
  const area = Buffer.alloc(16)
  getArea(window, area)
  const [left = 0, top = 0, right = 0, bottom = 0] = [0, 4, 8, 12].map((at) => area.readInt32LE(at))
  return [left, top, right - left, bottom - top]
}

const focusedWindow = (): number => {
  const record = Buffer.alloc(72)
  record.writeUInt32LE(record.length)
  getThread(0, record)
  return Number(record.readBigInt64LE(16))
}

const typeOf = (window: number): number => {
  const kind = kindOf(window)
  if (kind === MENU) return Type.menu
  if (kind === 'Edit') return Type.edit
  if (kind !== 'Button') return Type.pane
  return (getLong(window, STYLE) & 0xf) === CHECK_BOX ? Type.checkBox : Type.button
}

/** A window, or a control inside one. What it tells is true at the moment when it is asked. */
class WindowControl implements Control {
  readonly properties: Control['properties']
  readonly #window: number
  readonly #type: number

  constructor(window: number) {
    const type = typeOf(window)
    this.#window = window
    this.#type = type
    this.properties = {
      30000: [42, window],
      get 30001() {
        return areaOf(window)
      },
      30003: type,
      get 30005() {
        return type === Type.edit ? '' : textOf(window).replace('&', '')
      },
      get 30008() {
        return focusedWindow() === window
      },
      get 30010() {
        return isEnabled(window) !== 0
      },
      get 30022() {
        return isVisible(window) === 0
      },
      get 30086() {
        return type === Type.checkBox ? ask(window, STATE, 0, null) : 0
      },
    }
  }

  get children(): readonly Control[] {
    const found = [...menuOf(this.#window)]
    for (let inner = getRelated(this.#window, INSIDE); inner; inner = getRelated(inner, NEXT))
      found.push(controlOf(inner))
    return found
  }

  get text(): string | undefined {
    return this.#type === Type.edit ? textOf(this.#window).replaceAll('\r\n', '\n') : undefined
  }

  get selection(): readonly [number, number] {
    const both = ask(this.#window, SELECTION, 0, null)
    // Windows counts two for the end of a line.
    const placeOf = (end: number) => textOf(this.#window).slice(0, end).replaceAll('\r\n', '\n').length
    return [placeOf(both & 0xffff), placeOf(both >>> 16)]
  }

  get onPress(): (() => void) | undefined {
    const isPressable = this.#type === Type.button || this.#type === Type.checkBox
    return isPressable ? () => tell(this.#window, CLICK, 0, 0) : undefined
  }
}

/** The same object for each window as long as it lives. */
const controls = new Map<number, Control>()
const controlOf = (window: number): Control => {
  const control = controls.get(window) ?? new WindowControl(window)
  controls.set(window, control)
  return control
}

const menuItem = (window: number, name: string, onPress: () => void): Control => ({
  properties: {
    30000: [42, window, name.length],
    30001: areaOf(window),
    30003: Type.menuItem,
    30005: name,
    30010: true,
  },
  onPress,
})
let editor = 0
/** Wine lets nobody read another program's menus. This is what the tests press in its text editor, by their letters. */
const menuOf = (window: number): readonly Control[] => {
  const open = () => {
    editor = window
    tell(window, COMMAND, OPEN_MENU, 'e'.charCodeAt(0))
  }
  const selectAll = () => tell(editor, CHARACTER, 'a'.charCodeAt(0), 0)
  const kind = kindOf(window)
  if (kind === 'Notepad') return [menuItem(window, 'Edit', open)]
  return kind === MENU ? [menuItem(window, 'Select All', selectAll)] : []
}

/** From here on Windows gives this in the place of UI Automation to whoever asks for it in this process. */
export const offerAutomation = () => {
  startCom()
  const automation = automationOver({
    windows: { get: controlOf, values: () => controls.values() },
    silent: new Set(),
    get focused() {
      return controlOf(focusedWindow())
    },
  })
  register(guid(AUTOMATION), factoryOf(automation), IN_THIS_PROCESS, FOR_MANY, Buffer.alloc(4))
}
