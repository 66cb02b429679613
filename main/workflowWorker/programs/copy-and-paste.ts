import { z } from 'zod'
import { isTerminal } from '#shared/app-names'
import { systemClock, wait } from '#shared/lib'
import type { ClipboardContext } from '#shared/workflow'
import { actsOfKeys, actsOfText, readingInFront } from '../consent/index.ts'
import { contentRef, savedContentOf, showContent, unknownContent } from '../content/index.ts'
import { guardTypingTarget } from '../screen/index.ts'
import { defineTool, failed, nothing, type ToolContext } from '../tools/index.ts'
import { mainModifier } from './keys.ts'
import { pasteIntoFocusedApp, savedTextOf } from './typing.ts'

/** A program puts the copy there when it gets to it. */
const COPY_TIME_MS = 1500
const LOOK_EVERY_MS = 50

const textOf = (clipboard: ClipboardContext): string => {
  if (clipboard.kind === 'paths') return clipboard.paths.map(({ path }) => path).join('\n')
  return clipboard.kind === 'text' ? clipboard.text : ''
}

/** Reads the text that the keys have copied; null when nobody can tell that it was selected. */
const copiedText = async ({ callHost, signal }: ToolContext): Promise<string | null> => {
  const program = await callHost('get-app-in-front')
  // Without a selection the keys would end what runs there.
  if (mainModifier() === 'ctrl' && program && isTerminal(program))
    return (await callHost('read-selected-text')) || null
  const before = textOf(await callHost('read-clipboard'))
  if (!(await callHost('press-keys', [mainModifier(), 'c']))) return null
  const end = systemClock.now() + COPY_TIME_MS
  while (systemClock.now() < end) {
    await wait(systemClock, LOOK_EVERY_MS, signal)
    const now = textOf(await callHost('read-clipboard'))
    if (now && now !== before) return now
  }
  // Somebody may copy the same text once more.
  const selected = await callHost('read-selected-text').catch(() => null)
  signal.throwIfAborted()
  return before && selected?.trim() === before ? before : null
}

const COPIED = 'Copied text'

const copySelection = defineTool({
  name: 'copy_selection',
  input: z.object({}),
  touches: () => 'program in front',
  brings: 'private',
  acts: readingInFront,
  run: async (_input, context) => {
    const text = await copiedText(context)
    // What stood there before may be a password: only a new text is the selection.
    if (text === null)
      return failed(
        'Error: Nothing new was copied: either nothing is selected, or the clipboard held the same already.',
      )
    const { id } = savedContentOf(context).registerContent(context, {
      kind: 'observed',
      label: COPIED,
      text,
    })
    return `Copied the selection.\n${showContent(id, text)}`
  },
})

const readClipboard = defineTool({
  name: 'read_clipboard',
  input: z.object({}),
  brings: 'private',
  touches: nothing,
  acts: () => [{ does: 'read', target: 'selection' }],
  run: async (_input, context) => {
    const clipboard = await context.callHost('read-clipboard')
    if (clipboard.kind === 'empty') return 'The clipboard is empty.'
    if (clipboard.kind === 'paths') {
      const lines = clipboard.paths.map(({ path, isDirectory }) => `${path}${isDirectory ? ' (folder)' : ''}`)
      return `The clipboard holds files or folders:\n${lines.join('\n')}`
    }
    const { text } = clipboard
    const { id } = savedContentOf(context).registerContent(context, {
      kind: 'observed',
      label: 'Text on the clipboard',
      text,
    })
    return `The clipboard holds a text.\n${showContent(id, text)}`
  },
})

/** Finds the text to paste. After a copy that one is meant, also when another was written before. */
const referenceToPaste = (context: ToolContext, reference: string | undefined): string | undefined => {
  const newest = savedContentOf(context).items.at(-1)
  return reference || (newest?.label === COPIED ? newest.id : undefined)
}

const pasteContent = defineTool({
  name: 'paste_content',
  input: z.object({ contentRef }),
  touches: () => 'field in front',
  brings: 'nothing',
  acts: (input, context) => {
    const reference = referenceToPaste(context, input.contentRef)
    const text = savedTextOf(context, reference)
    return text || reference ? actsOfText(context, text) : actsOfKeys(context, [mainModifier(), 'v'])
  },
  run: async (input, context) => {
    const content = savedTextOf(context, referenceToPaste(context, input.contentRef))
    if (content) return pasteIntoFocusedApp(context, content)
    if (input.contentRef) return unknownContent(input.contentRef)
    const refusal = await guardTypingTarget(context)
    if (refusal) return refusal
    return (await context.callHost('press-keys', [mainModifier(), 'v'], context.agreedApp))
      ? 'Pasted what is on the clipboard.'
      : failed('Error: The keys could not be pressed.')
  },
})

export const clipboardTools = [readClipboard, copySelection, pasteContent]
