export type LibraryHandle = ReturnType<typeof import('koffi')['load']>
type Address = bigint | null

/** The signs on the keys of the United States, each at its place. */
const american = "asdfhgzxcv bqweryt123465=97-80]ou[ip lj'k;\\,/nm.  `"
const AS_SHOWN = 3
const WITHOUT_DEAD_KEYS = 1
const HANDLED = 4

interface LayoutParts
  extends Readonly<Record<'foundation' | 'services' | 'keyboard' | 'signs', LibraryHandle>> {
  /** Knows which keyboard is there. */
  readonly source: Address
  readonly constantOf: (library: LibraryHandle, name: string) => Address
}

/** Finds the key that has a sign now: people change from one language to another. */
export const openLayout = ({ foundation, services, keyboard, signs, source, constantOf }: LayoutParts) => {
  const turnLoop: (mode: Address, seconds: number, once: boolean) => number = foundation.func(
    'int CFRunLoopRunInMode(void *mode, double seconds, bool once)',
  )
  const bytesOf: (data: Address) => Address = foundation.func('void *CFDataGetBytePtr(void *data)')
  const release: (value: Address) => void = foundation.func('void CFRelease(void *value)')
  // An input method, as for Japanese, is no layout: it only uses one.
  const copyLayout: () => Address = keyboard.func(
    'void *TISCopyCurrentASCIICapableKeyboardLayoutInputSource()',
  )
  const propertyOf: (source: Address, name: Address) => Address = keyboard.func(
    'void *TISGetInputSourceProperty(void *source, void *name)',
  )
  const kindOf: (source: Address) => number = services.func(
    'uint32_t CGEventSourceGetKeyboardType(void *source)',
  )
  const translate: (...values: readonly (Address | number | Buffer)[]) => number = signs.func(
    'int32_t UCKeyTranslate(void *layout, uint16_t place, uint16_t action, uint32_t modifiers, uint32_t kind, uint32_t options, void *dead, unsigned long longest, void *length, void *text)',
  )
  const mode = constantOf(foundation, 'kCFRunLoopDefaultMode')
  const layoutName = constantOf(keyboard, 'kTISPropertyUnicodeKeyLayoutData')

  return (sign: string): number => {
    // macOS tells of another layout only in this way.
    while (turnLoop(mode, 0, true) === HANDLED);
    const layout = copyLayout()
    const data = layout && propertyOf(layout, layoutName)
    const [dead, length, text] = [Buffer.alloc(4), Buffer.alloc(8), Buffer.alloc(8)]
    const hasSign = (place: number): boolean => {
      dead.fill(0)
      const [kind, longest] = [kindOf(source), text.length / 2]
      const values = [AS_SHOWN, 0, kind, WITHOUT_DEAD_KEYS, dead, longest, length, text] as const
      return (
        translate(bytesOf(data), place, ...values) === 0 &&
        text.toString('utf16le', 0, Number(length.readBigUInt64LE()) * 2) === sign
      )
    }
    const places = data ? [...american].map((_, place) => place) : []
    const found = places.find(hasSign)
    if (layout) release(layout)
    // Where a sign needs a second key, the shortcuts of most programs lie on the same place as in the United States.
    return found ?? american.indexOf(sign)
  }
}
