import { afterEach, describe, expect, it } from 'vitest'
import { publish, relayLocalEventsToRendererBus, subscribe, type WindowTopic } from './index.ts'

const undo: (() => void)[] = []
const calls: string[] = []
const listen = (name: string, then?: () => void) => {
  const handler = ({ text }: { text: string }) => {
    calls.push(`${name} ${text}`)
    then?.()
  }
  const unsubscribe = subscribe('voiceCommandPartial', handler)
  undo.push(unsubscribe, unsubscribe)
  return { handler, unsubscribe }
}
const say = (text: string) => publish('voiceCommandPartial', { text })
const taken = () => calls.splice(0)

afterEach(() => {
  for (const remove of undo.splice(0)) remove()
  calls.length = 0
})

describe('bus', () => {
  it('calls handlers in the order of their subscription, with the first value only', () => {
    const seen: unknown[][] = []
    undo.push(subscribe('alertError', (...args: unknown[]) => seen.push(args)))
    Reflect.apply(publish, null, ['alertError', { message: 'a' }, 'b', 'c'])
    expect(seen).toEqual([[{ message: 'a' }]])

    listen('first')
    listen('second')
    say('x')
    expect(taken()).toEqual(['first x', 'second x'])
  })

  it('delivers to those who are subscribed at the moment of their turn', () => {
    const once = listen('once', () => {
      once.unsubscribe()
      removed.unsubscribe()
      listen('late')
    })
    const removed = listen('removed')
    listen('last')
    say('1')
    expect(taken()).toEqual(['once 1', 'last 1'])
    say('2')
    expect(taken()).toEqual(['last 2', 'late 2'])
  })

  it('removes the earliest subscription of a handler that has several', () => {
    const { handler, unsubscribe } = listen('twice')
    listen('between')
    subscribe('voiceCommandPartial', handler)
    unsubscribe()
    say('1')
    expect(taken()).toEqual(['between 1', 'twice 1'])
    unsubscribe()
    unsubscribe()
    say('2')
    expect(taken()).toEqual(['between 2'])
  })

  it('hands an error to the publisher and calls nobody after it', () => {
    listen('broken', () => {
      throw new Error('broken')
    })
    listen('next')
    expect(() => say('x')).toThrow('broken')
    expect(taken()).toEqual(['broken x'])
  })

  it('ignores a publish and refuses a subscription outside its table', () => {
    for (const topic of ['unknown', 'toString'] as string[] as WindowTopic[]) {
      expect(() => publish(topic, undefined)).not.toThrow()
      expect(() => subscribe(topic, () => {})).toThrow(topic)
    }
  })
})

it('relays only what this window started', () => {
  const initiatorRef = { current: 'not set yet' }
  const sent: unknown[] = []
  const stop = relayLocalEventsToRendererBus(
    ['tourStepChanged', 'tourPaused', 'alertError'],
    initiatorRef,
    (...args) => sent.push(args),
  )
  initiatorRef.current = 'me'
  const step = { tourKey: 'panel', stepIndex: 1 }
  publish('tourStepChanged', { ...step, initiator: 'me' })
  publish('tourStepChanged', { ...step, initiator: 'another' })
  publish('tourPaused', true)
  publish('alertError', { message: 'no initiator' })
  stop()
  publish('tourStepChanged', { ...step, initiator: 'me' })
  expect(sent).toEqual([['tourStepChanged', { ...step, initiator: 'me' }]])
})
