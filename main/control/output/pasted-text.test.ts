import { beforeEach, expect, it } from 'vitest'
import { FakeClock, forgetListeners } from '#main/shell/testing'
import type { AccessibilityElement } from '#shared/accessibility'
import { publish, subscribe } from '#shared/events/main'
import { PastedText } from './pasted-text.ts'

let clock: FakeClock
let pastedText: PastedText
/** What the field tells; null when it tells nothing. */
let text: string | null
const field = { appName: 'Notepad', processId: 7 } as AccessibilityElement

beforeEach(() => {
  forgetListeners()
  subscribe('accessibilityMethodRequest', ({ callbackId }) =>
    publish('accessibilityMethodResponse', { callbackId, success: true, result: text }),
  )
  clock = new FakeClock()
  pastedText = new PastedText(clock)
  text = 'Dear Ada'
})

const settle = () => new Promise(setImmediate)
/** Pastes something; how long it took is told once it is over. */
const paste = async (written = 'hello') => {
  const start = clock.now()
  const pasted: { ms?: number } = {}
  const end = () => {
    pasted.ms = clock.now() - start
  }
  void pastedText.untilTaken(field, written, async () => true).then(end)
  await settle()
  return pasted
}

it('waits until the field has changed, also while its program stands still', async () => {
  const pasted = await paste()
  await clock.pass(1000)
  text = null
  await clock.pass(1000)
  expect(pasted.ms).toBeUndefined()
  text = 'Dear Ada, hello'
  await clock.pass(100)
  expect(pasted.ms).toBeLessThanOrEqual(2100)
})

it('doesn’t wait where no text is told, and only once where it never changes', async () => {
  text = null
  expect(await paste()).toEqual({ ms: 0 })
  text = ''
  const pasted = await paste()
  await clock.pass(10_000)
  expect(pasted.ms).toBeGreaterThanOrEqual(5000)
  expect(await paste()).toEqual({ ms: 0 })
})

it('waits for a line break, too, but not long: a field of one line drops it', async () => {
  const pasted = await paste('\n\n')
  await clock.pass(1000)
  expect(pasted.ms).toBeUndefined()
  text = 'Dear Ada\n\n'
  await clock.pass(100)
  expect(pasted.ms).toBeLessThanOrEqual(1100)

  const dropped = await paste('\n')
  await clock.pass(2000)
  expect(dropped.ms).toBeLessThanOrEqual(1600)
  const next = await paste()
  await clock.pass(1000)
  expect(next.ms, 'the next text is waited for').toBeUndefined()
})
