/** A record of the type INPUT, which holds one keyboard event, as 64-bit Windows lays it out. */
const RECORD_SIZE = 40
const KEYBOARD = 1
const KEY_UP = 2
const UNICODE = 4
const TAB = 9
const LONGEST_TITLE = 1024

/**
 * The events that type a text: each UTF-16 unit goes down and up as the character that it is, whatever the
 * keyboard's layout has.
 */
export const encodeText = (text: string): Buffer => {
  const records = Buffer.alloc(text.length * 2 * RECORD_SIZE)
  const write = (at: number, unit: number, flags: number) => {
    records.writeUInt32LE(KEYBOARD, at)
    // A tab is a key that programs act on, not a character.
    if (unit === TAB) records.writeUInt16LE(TAB, at + 8)
    else records.writeUInt16LE(unit, at + 10)
    records.writeUInt32LE(unit === TAB ? flags : flags | UNICODE, at + 12)
  }
  for (let index = 0; index < text.length; index++) {
    const at = index * 2 * RECORD_SIZE
    write(at, text.charCodeAt(index), 0)
    write(at + RECORD_SIZE, text.charCodeAt(index), KEY_UP)
  }
  return records
}

type SendInput = (count: number, records: Buffer, size: number) => number | Promise<number>
type GetWindowText = (window: number, text: Buffer, units: number) => number | Promise<number>

/**
 * What Windows itself is asked for, because the automation library knows only the characters of the system's
 * old code page: it loses all others of a text, and of a window's title.
 */
export const openWindows = async () => {
  const { default: koffi } = await import('koffi')
  const library = koffi.load('user32.dll')
  const sendInput: SendInput = library.func(
    'uint32_t __stdcall SendInput(uint32_t count, void *records, int size)',
  )
  const getWindowText: GetWindowText = library.func(
    'int __stdcall GetWindowTextW(intptr_t window, _Out_ void *text, int units)',
  )
  return {
    /** All of it arrives together, with no key of somebody else in it. */
    async typeString(text: string): Promise<void> {
      const records = encodeText(text)
      const count = records.length / RECORD_SIZE
      if ((await sendInput(count, records, RECORD_SIZE)) < count)
        throw new Error('Windows did not let the text through')
    },
    async getWindowTitle(window: number): Promise<string> {
      const text = Buffer.alloc(LONGEST_TITLE * 2)
      const length = await getWindowText(window, text, LONGEST_TITLE)
      return text.toString('utf16le', 0, length * 2)
    },
  }
}
