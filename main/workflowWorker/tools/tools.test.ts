import { expect, test } from 'vitest'
import { z } from 'zod'
import type { BuiltInToolName } from '#shared/automation'
import { CallGuard } from './call-guard.ts'
import { checkInput } from './check-input.ts'
import { defineTool, harmless, nothing, type Tool } from './tool.ts'
import { normalizeToolCallArgs, resolveAgentToolName } from './tool-names.ts'

const names = ['append_to_file', 'read_user_file', 'write_user_file', 'delete_path', 'run_command']

test.each([
  ['delete_path', 'delete_path'],
  ['Delete-Path', 'delete_path'],
  ['write_file', 'write_user_file'],
  ["Read a user's file", 'read_user_file'],
  ['functions.run_command', 'run_command'],
  ['mcp__github__run_command', null],
  ['ls', null],
  ['___', null],
  ['a', null],
  ['fly_to_moon', null],
])('a model that calls %s means %s', (name, expected) => {
  expect(resolveAgentToolName(name, names)).toBe(expected)
})

test('arguments find their place when their names are written a little differently', () => {
  const given = { file_path: 'a', Content: 'b', other: 1 }
  expect(normalizeToolCallArgs(given, ['filePath', 'content'])).toEqual({
    filePath: 'a',
    content: 'b',
    other: 1,
  })
  expect(normalizeToolCallArgs({ filePath: 'a', file_path: 'b' }, ['filePath'])).toMatchObject({
    filePath: 'a',
  })
  const typed = { text: 'e5', element: '[e4]' }
  expect(normalizeToolCallArgs(typed, ['text', 'ref'])).toEqual({ text: 'e5', ref: '[e4]' })
})

const tool = (name: BuiltInToolName, more = {}) =>
  defineTool({
    name,
    input: z.object({}),
    touches: nothing,
    acts: harmless,
    brings: 'nothing',
    run: async () => 'Done',
    ...more,
  })
const look = tool('list_directory')
const act = tool('open_app')
const ask = tool('request_user_input')

test('the same is read twice, and again once something was done', () => {
  const guard = new CallGuard()
  const isRefused = () => guard.refuse(look, { at: 'a' })?.includes('with these exact arguments') ?? false
  expect([isRefused(), isRefused(), isRefused()]).toEqual([false, false, true])
  guard.refuse(ask, {})
  expect(isRefused()).toBe(true)
  guard.refuse(act, {})
  expect(isRefused()).toBe(false)
})

test('a tool reads five things in a row only if it gathers them', () => {
  const last = (one: typeof look) => {
    const guard = new CallGuard()
    return [1, 2, 3, 4, 5].map((at) => guard.refuse(one, { at })).at(-1)
  }
  expect(last(look)).toContain('several times')
  expect(last({ ...look, isGathering: true })).toBeNull()
})

test('what is done once isn’t done again with the same arguments', () => {
  const guard = new CallGuard()
  const once = { ...act, isDoneOnce: true }
  guard.noteCompleted(once, { name: 'a' })
  expect(guard.refuse(once, { name: 'a' })).toContain('already completed')
  expect([guard.refuse(once, { name: 'b' }), guard.refuse(act, { name: 'a' })]).toEqual([null, null])
})

test('an answer is held back once while a file is owed, until something has been done that may have saved one', () => {
  const reply: Tool = { ...look, name: 'respond_to_user', category: 'output' }
  const answers = (name: string, category: Tool['category'] = 'act', isDone = true) => {
    const guard = new CallGuard(true)
    const before = { ...look, name, category } as Tool
    guard.refuse(before, {})
    if (isDone) guard.noteCompleted(before, {})
    return [guard.refuse(reply, {}), guard.refuse(reply, {})]
  }
  const heldBack = [expect.stringContaining('NOT FINISHED'), null]
  for (const name of ['write_user_file', 'run_ui_steps', 'mcp__drive__upload']) {
    expect([name, answers(name)]).toEqual([name, [null, null]])
    expect([name, answers(name, 'act', false)]).toEqual([name, heldBack])
  }
  expect(answers('click_element')).toEqual(heldBack)
  expect(answers('mcp__calendar__list_events', 'observe')).toEqual(heldBack)
})

test('a model is told of four faults at most', () => {
  const many = Object.fromEntries(['a', 'b', 'c', 'd', 'e'].map((name) => [name, z.string()]))
  const checked = checkInput({ ...look, input: z.object(many) }, { a: 1 })
  expect('problem' in checked && checked.problem.match(/\w: Invalid/g)).toHaveLength(4)
})
