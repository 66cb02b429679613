import { beforeEach, expect, test } from 'vitest'
import { correctDictation } from '#main/keyboardWorker'
import type { AccessibilityElement } from '#shared/accessibility'
import { DictationTyping } from './index.ts'

/** What arrived in the person's program, and how. */
let arrived: string[]
/** Ends the text that is being typed. */
let finish: (isTyped: boolean) => void
let stopping: AbortController
/** The person goes to another field. */
let leaving: AbortController
let typing: DictationTyping
const settle = () => new Promise(setImmediate)

const field = { appName: 'Code' } as AccessibilityElement

beforeEach(() => {
  arrived = []
  stopping = new AbortController()
  leaving = new AbortController()
  const output: ConstructorParameters<typeof DictationTyping>[0] = {
    get typingSignal() {
      return stopping.signal
    },
    typeIfFocused: async (_text, type, isCancelled) => {
      // Somebody looks for a place first.
      await settle()
      if (isCancelled?.()) return false
      const typeHere = (text: string, applyCorrections: boolean) => {
        arrived.push(applyCorrections ? correctDictation(text, 'en-gb') : text)
        return new Promise<boolean>((resolve) => {
          finish = resolve
        })
      }
      return type(typeHere, leaving.signal, field)
    },
    typeDictation: async (text, applyCorrections, typeHere) =>
      text === 'stop dictation' || (typeHere?.(text, applyCorrections) ?? false),
    pasteFromClipboardAsync: async (text, over, into) => {
      expect(into).toBe(field)
      if (text.includes('lost')) throw new Error('The clipboard is busy')
      if (over?.aborted) return false
      arrived.push(`pasted ${text}`)
      return true
    },
    abortTyping() {
      stopping.abort()
      stopping = new AbortController()
      finish(false)
    },
  }
  typing = new DictationTyping(output, () => 'en-gb')
})

test('texts arrive in the order in which they were said, however long one takes to get ready', async () => {
  let rewrite = (_text: string) => {}
  typing.setOutputTransform(
    (text) =>
      new Promise((resolve, reject) => {
        rewrite = (rewritten) => (rewritten ? resolve({ text: rewritten }) : reject(new Error(text)))
      }),
  )
  const texts = [typing.typeDictation('um one'), typing.typeHeldDictation({ text: 'two' })]
  await settle()
  expect(arrived).toEqual([])
  rewrite('One.')
  await settle()
  await settle()
  expect(arrived).toEqual(['One.'])
  finish(true)
  await Promise.all([texts[0], settle()])
  await settle()
  expect(arrived, 'without the transform').toEqual(['One.', 'two'])
  finish(true)
  await texts[1]

  const last = typing.typeDictation('three')
  await settle()
  rewrite('')
  await settle()
  await settle()
  expect(arrived.at(-1), 'a failed transform loses no word').toBe('three')
  finish(true)
  await last
})

test('nothing is typed that nobody said, nor what steers live dictation', async () => {
  for (const text of [' ', '[BLANK_AUDIO]', '(music)', 'stop dictation']) await typing.typeDictation(text)
  expect(arrived).toEqual([])
  for (const text of ['stop dictation', '(a + b)']) {
    const typed = typing.typeHeldDictation({ text })
    await settle()
    await settle()
    finish(true)
    await typed
  }
  expect(arrived, 'held keys say that it is text').toEqual(['stop dictation', '(a + b)'])
})

test('“new line” begins one when it is all that was said', async () => {
  typing.setOutputTransform(async (text) => ({ text: text.toUpperCase() }))
  const type = async (typed: Promise<void>) => {
    await settle()
    await settle()
    finish(true)
    await typed
  }
  await type(typing.typeDictation(' New line.'))
  await type(typing.typeDictation(' A new line.'))
  await type(typing.typeHeldDictation({ text: 'New paragraph', paste: true }))
  expect(arrived).toEqual(['\n', ' A NEW LINE.', '\n\n'])
})

test.each([
  ['an interruption', () => typing.interruptTyping()],
  ['a stop of everything', () => stopping.abort()],
])('%s ends what waits too, and the next text is typed again', async (_name, end) => {
  const texts = [typing.typeDictation('one'), typing.typeDictation('two')]
  await settle()
  await settle()
  end()
  finish(false)
  await Promise.all(texts)
  expect(arrived).toEqual(['one'])
  stopping = new AbortController()
  void typing.typeDictation('three')
  await settle()
  await settle()
  expect(arrived).toEqual(['one', 'three'])
})

test('a text that took too long to get ready is left to whoever keeps it', async () => {
  typing.setOutputTransform(async (text) => ({ text: text.toUpperCase() }))
  const kept: string[] = []
  await typing.typeDictation('one', (text) => kept.push(text) > 0)
  expect([kept, arrived]).toEqual([['ONE'], []])
})

test('an interruption leaves the texts of others alone', async () => {
  const { signal } = stopping
  typing.interruptTyping()
  expect(signal.aborted).toBe(false)
})

test('a text is pasted into no other field than its own', async () => {
  leaving.abort()
  await typing.typeHeldDictation({ text: 'const a = 1', paste: true })
  expect(arrived).toEqual([])
})

test('what can’t be pasted doesn’t keep the next one back', async () => {
  await typing.typeHeldDictation({ text: 'lost', paste: true })
  await typing.typeHeldDictation({ text: 'const a = 1', paste: true })
  expect(arrived).toEqual(['pasted const a = 1'])
})
