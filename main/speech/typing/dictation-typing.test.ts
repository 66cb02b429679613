import { beforeEach, expect, test } from 'vitest'
import { correctDictation } from '#main/control/output'
import { FakeClock } from '#main/shell/testing'
import { DictationTyping } from './index.ts'

/** What arrived in the person's program, and how. */
let arrived: string[]
/** Ends the text that is being typed. */
let finish: (isTyped: boolean) => void
let stopping: AbortController
let typing: DictationTyping
let clock: FakeClock
/** What the panel keeps. */
let kept: string[]
const settle = () => new Promise(setImmediate)

beforeEach(() => {
  arrived = []
  kept = []
  clock = new FakeClock()
  stopping = new AbortController()
  const outputs: ConstructorParameters<typeof DictationTyping>[0] = {
    get typingSignal() {
      return stopping.signal
    },
    typeIfFocused: async (_text, type, isCancelled) => {
      // Somebody looks for a place first.
      await settle()
      if (isCancelled?.()) return false
      const typeHere: Parameters<typeof type>[0] = (text, applyCorrections, manner) => {
        const written = applyCorrections ? correctDictation(text, 'en-gb') : text
        arrived.push(manner === 'whole' ? `whole: ${written}` : written)
        return new Promise<boolean>((resolve) => {
          finish = resolve
        })
      }
      return type(typeHere)
    },
    typeDictation: async (text, applyCorrections, typeHere) =>
      text === 'stop dictation' || (typeHere?.(text, applyCorrections) ?? false),
    keepInPanel: (text) => void kept.push(text),
    abortTyping() {
      stopping.abort()
      stopping = new AbortController()
      finish(false)
    },
  }
  typing = new DictationTyping(outputs, () => 'en-gb', clock)
})

test('texts arrive in the order in which they were said, however long one takes to get ready', async () => {
  let rewrite = (_text: string) => {}
  typing.setOutputTransform(
    (text) =>
      new Promise((resolve, reject) => {
        rewrite = (rewritten) => (rewritten ? resolve({ text: rewritten }) : reject(new Error(text)))
      }),
  )
  const texts = [typing.typeDictation('um one', clock.now()), typing.typeHeldDictation({ text: 'two' })]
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

  const last = typing.typeDictation('three', clock.now())
  await settle()
  rewrite('')
  await settle()
  await settle()
  expect(arrived.at(-1), 'a failed transform loses no word').toBe('three')
  finish(true)
  await last
})

test('nothing is typed that nobody said, nor what steers live dictation', async () => {
  for (const text of [' ', '[BLANK_AUDIO]', '(music)', 'stop dictation'])
    await typing.typeDictation(text, clock.now())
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
  await type(typing.typeDictation(' New line.', clock.now()))
  await type(typing.typeDictation(' A new line.', clock.now()))
  await type(typing.typeHeldDictation({ text: 'New paragraph', paste: true }))
  expect(arrived).toEqual(['\n', ' A NEW LINE.', '\n\n'])
})

test.each([
  ['an interruption', () => typing.interruptTyping()],
  ['a stop of everything', () => stopping.abort()],
])('%s ends what waits too, and the next text is typed again', async (_name, end) => {
  const texts = [typing.typeDictation('one', clock.now()), typing.typeDictation('two', clock.now())]
  await settle()
  await settle()
  end()
  finish(false)
  await Promise.all(texts)
  expect(arrived).toEqual(['one'])
  stopping = new AbortController()
  void typing.typeDictation('three', clock.now())
  await settle()
  await settle()
  expect(arrived).toEqual(['one', 'three'])
})

test('a text that is late already, or once it is rewritten, is kept', async () => {
  typing.setOutputTransform(async (text) => {
    await clock.pass(20_000)
    return { text: text.toUpperCase() }
  })
  const saidAt = clock.now()
  await clock.pass(15_000)
  await typing.typeDictation('one', saidAt)
  await typing.typeDictation('two', saidAt)
  expect([kept, arrived]).toEqual([['ONE', 'two'], []])
})

test('an interruption leaves the texts of others alone', async () => {
  const { signal } = stopping
  typing.interruptTyping()
  expect(signal.aborted).toBe(false)
})

test('program code arrives whole, since its editor would add to each line that is typed', async () => {
  const typed = typing.typeHeldDictation({ text: 'const a = 1', paste: true })
  await settle()
  await settle()
  finish(true)
  await typed
  expect(arrived).toEqual(['whole: const a = 1'])
})
