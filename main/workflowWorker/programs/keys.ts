import { z } from 'zod'
import { canonicalKey, keyNames } from '#shared/devices/key-names'
import { actsOfKeys, typedLinesOf } from '../consent/index.ts'
import { guardTypingTarget, questionInFront, screenRefsOf } from '../screen/index.ts'
import { defineTool, failed, harmless, type ToolAnswer, type ToolContext } from '../tools/index.ts'

const knownKeys = new Set(keyNames.map(({ key }) => key).filter((key) => !/^(mouse|gamepad)_/.test(key)))

/** The keys of "Ctrl+Shift+S"; null when one of them is on no keyboard. A "+" at the end is the key itself. */
const keysOfShortcut = (shortcut: string): readonly string[] | null => {
  const names = shortcut
    .trim()
    .replace(/(^|\+)\s*(?:\+|plus)$/i, '$1shift+=')
    .split('+')
    .map((name) => canonicalKey(name.trim().replace(/(?<=\w) (?=\w)/g, '')))
  return names.every((name) => knownKeys.has(name)) ? [...new Set(names)] : null
}

/** macOS has its own key where other systems have "ctrl". */
export const mainModifier = () => (process.platform === 'darwin' ? 'cmd' : 'ctrl')

/** How they stand in a line that the person is asked about: a key may change what will run. */
const writtenKeys = (keys: readonly string[]): string => {
  const [key = ''] = keys
  if (keys.some((one) => /^(?:numpad_)?enter$/.test(one))) return '\n'
  return keys.length === 1 && key.length === 1 ? key : ` <${keys.join('+')}> `
}

/** Signs and pasted texts change a field, and so do the keys that delete. Others only lead through it. */
const changesText = (keys: readonly string[]): boolean =>
  keys.some((key) => /^(?:space|backspace|delete|insert)$/.test(key)) ||
  (keys.includes(mainModifier())
    ? keys.some((key) => ['v', 'x', 'y', 'z'].includes(key))
    : !keys.includes('alt') && keys.some((key) => key.length === 1))

const press = async (context: ToolContext, keys: readonly string[], done: string): Promise<ToolAnswer> => {
  typedLinesOf(context).add(writtenKeys(keys))
  // Enter presses a control as well as a click does.
  screenRefsOf(context).isWorn = true
  return (await context.callHost('press-keys', keys, context.agreedApp))
    ? done
    : failed('Error: The keys could not be pressed.')
}

const keyboardShortcut = defineTool({
  name: 'keyboard_shortcut',
  input: z.object({ shortcut: z.string().describe('Such as Ctrl+Shift+S or Enter') }),
  touches: () => 'program in front',
  brings: 'nothing',
  acts: async ({ shortcut }, context) => {
    const keys = keysOfShortcut(shortcut)
    return keys
      ? actsOfKeys(context, keys, { question: await questionInFront(context) })
      : failed(
          `Error: "${shortcut}" is no key combination. Write the keys with "+" between them, such as Ctrl+Shift+S.`,
        )
  },
  run: async ({ shortcut }, context) => {
    const keys = keysOfShortcut(shortcut) ?? []
    const refusal = changesText(keys) ? await guardTypingTarget(context) : null
    return refusal ?? press(context, keys, `Pressed ${shortcut.trim()}.`)
  },
})

const selectAllText = defineTool({
  name: 'select_all_text',
  input: z.object({}),
  touches: () => 'program in front',
  brings: 'nothing',
  acts: harmless,
  run: (_input, context) => press(context, [mainModifier(), 'a'], 'Selected all text.'),
})

export const keyTools = [keyboardShortcut, selectAllText]
