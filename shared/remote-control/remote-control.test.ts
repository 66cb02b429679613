import { describe, expect, it } from 'vitest'
import { readPeerMessage, readRemoteEvent } from './index.ts'

const macroWith = (events: unknown, more = {}) => [
  'greet',
  { name: 'Greet', commands: ['greet'], events, ...more },
]
const step = { eventType: 'Type', typedPhrase: 'hello' }

describe('what comes from another device', () => {
  it('is taken as it is meant, without the fields that nobody asked for', () => {
    const steps = [
      { ...step, keys: null, script: 'rm -rf' },
      { eventType: 'KeyPress', keys: ['a'], holdTimeMilliseconds: 0, isKeyLatch: true },
    ]
    const read = readRemoteEvent('CommandMacro', macroWith(steps, { issuedAt: 'now', run: 'me' }))
    expect(JSON.parse(JSON.stringify(read))).toEqual({
      isAccepted: true,
      content: [
        'greet',
        {
          name: 'Greet',
          commands: ['greet'],
          issuedAt: 'now',
          events: [step, { eventType: 'KeyPress', keys: ['a'], holdTimeMilliseconds: 0, isKeyLatch: true }],
        },
      ],
    })
  })

  it('may hold steps that a newer device knows; the others run', () => {
    const read = readRemoteEvent('CommandMacro', macroWith([{ eventType: 'Teleport', to: 'Mars' }, step]))
    expect(read).toMatchObject({ content: ['greet', { events: [{ typedPhrase: 'hello' }] }] })
  })

  it.each<[string, Parameters<typeof readRemoteEvent>]>([
    ['a command that is no text', ['Command', [{ toString: 'stop' }]]],
    ['a command without its text', ['Command', []]],
    ['an empty command', ['Command', ['']]],
    ['more arguments than there are', ['Command', ['stop', 'rm']]],
    ['a command of endless length', ['Command', ['a'.repeat(10_001)]]],
    ['a text of endless length', ['Type', ['a'.repeat(10_001)]]],
    ['a list for a text', ['Type', [['a']]]],
    ['a macro that is a text', ['CommandMacro', ['greet', 'Type hello']]],
    ['a macro without steps', ['CommandMacro', macroWith(undefined)]],
    ['steps that are a record', ['CommandMacro', macroWith({ length: 1, 0: step })]],
    ['a step that is nothing', ['CommandMacro', macroWith([null])]],
    ['a step without a kind', ['CommandMacro', macroWith([{ typedPhrase: 'a' }])]],
    ['a known step with a wrong field', ['CommandMacro', macroWith([{ ...step, typedPhrase: 7 }])]],
    [
      'a phrase of endless length',
      ['CommandMacro', macroWith([{ ...step, typedPhrase: 'a'.repeat(10_001) }])],
    ],
    ['keys that are a text', ['CommandMacro', macroWith([{ eventType: 'KeyPress', keys: 'a' }])]],
    ['a hold of minus one', ['CommandMacro', macroWith([{ eventType: 'Pause', holdTimeMilliseconds: -1 }])]],
    ['a hold of weeks', ['CommandMacro', macroWith([{ eventType: 'Pause', holdTimeMilliseconds: 1e10 }])]],
    ['a pointer sent to nowhere', ['CommandMacro', macroWith([{ eventType: 'MouseMove', mouseMoveX: 1e9 }])]],
    ['more steps than a macro has', ['CommandMacro', macroWith(Array(1001).fill(step))]],
    [
      'a message larger than a megabyte',
      ['CommandMacro', macroWith(Array(200).fill({ ...step, typedPhrase: 'a'.repeat(9000) }))],
    ],
    [
      'a control without an id',
      ['UserAppInterfaceCommand', [{ command: 'open', additionalCommandValue: 'x' }]],
    ],
    [
      'a control with a record for a value',
      ['UserAppInterfaceCommand', [{ appInterfaceControlId: 'a', additionalCommandValue: {} }]],
    ],
    ['nested without an end', ['Type', JSON.parse(`${'['.repeat(50_000)}${']'.repeat(50_000)}`)]],
    ['a workflow without a goal', ['WorkflowStart', [{}]]],
    ['answers to no question', ['WorkflowInput', [{ answers: { a: 'b' } }]]],
    [
      'answers that are functions of something',
      ['WorkflowInput', [{ requestId: 'q', answers: { a: { b: 1 } } }]],
    ],
  ])('is refused when it is %s', (_, [name, args]) => {
    const read = readRemoteEvent(name, args)
    expect(read.isAccepted).toBe(false)
  })

  it('is never repeated in the report of its refusal', () => {
    const read = readRemoteEvent('Type', [{ secret: 'my password' }])
    expect(read).toEqual({ isAccepted: false, refusal: 'Type refused: [object], 26 characters' })
  })

  it.each([
    ['{"type":"command","command":"jump"}', { type: 'command', command: 'jump' }],
    ['{"type":"macro","command":"a","macro":{"events":[]}}', { type: 'macro', macro: { events: [] } }],
  ])('over a direct connection is read from its text: %s', (text, content) => {
    expect(readPeerMessage(text)).toMatchObject({ isAccepted: true, content })
  })

  it.each([
    ['no JSON', 'jump'],
    ['bytes', new Uint8Array([1, 2])],
    ['another type', '{"type":"eval","command":"jump"}'],
    ['no type', '{"command":"jump"}'],
    ['a macro without steps', '{"type":"macro","command":"jump"}'],
    ['endless', `{"type":"command","command":"a","x":"${'a'.repeat(1024 * 1024)}"}`],
  ])('over a direct connection is refused when it is %s', (_, text) => {
    expect(readPeerMessage(text).isAccepted).toBe(false)
  })
})
