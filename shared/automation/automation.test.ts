import { expect, test } from 'vitest'
import {
  AUTOMATE_BUILT_IN_TOOLS,
  matchAutomateModelSelector,
  resolveRunToolAllowList,
  type ToolPolicy,
} from './index.ts'

const content = ['get_stored_content', 'list_stored_content', 'generate_text', 'summarize_text']

test.each<[string, 'assistant' | 'model', ToolPolicy | undefined, ToolPolicy | undefined, unknown]>([
  ['a model', 'model', undefined, undefined, [...content, 'translate_text', 'respond_to_user']],
  ['an assistant', 'assistant', undefined, undefined, null],
  ['one that may do nothing', 'assistant', { allow: [] }, undefined, ['respond_to_user']],
  ['one that may not even answer', 'model', { deny: ['*'] }, undefined, ['respond_to_user']],
  [
    'one that wants more than the server lets it',
    'assistant',
    { allow: ['run_command', 'type_text'] },
    { deny: ['run_command'] },
    ['respond_to_user', 'type_text'],
  ],
  [
    'groups and names',
    'assistant',
    { allow: ['@content', 'type_text'], deny: ['generate_text', 'translate_text'] },
    { allow: ['*'] },
    ['get_stored_content', 'list_stored_content', 'summarize_text', 'respond_to_user', 'type_text'],
  ],
])('the tools of %s', (_who, mode, run, server, expected) => {
  expect(resolveRunToolAllowList(mode, run, server)).toEqual(expected)
})

test('whoever may not destroy anything has all other tools', () => {
  const kept = resolveRunToolAllowList('assistant', { deny: ['@destructive'] }) ?? []
  const denied = AUTOMATE_BUILT_IN_TOOLS.map(({ name }) => name).filter((name) => !kept.includes(name))
  expect(denied).toEqual(['delete_path', 'move_path', 'run_command', 'run_skill_script'])
})

test('a model is chosen only when no other is meant', () => {
  const models = [
    { name: 'Owl', modelFamily: 'birds', sizeCode: 'S' },
    { name: 'Eagle', modelFamily: 'birds', sizeCode: 'L' },
    { name: 'Other', modelFamily: null },
  ]
  expect(matchAutomateModelSelector(models, { family: ' Birds', sizeCode: 'l' })).toBe(models[1])
  expect(() => matchAutomateModelSelector(models, { family: 'birds' })).toThrow('matches: Owl, Eagle')
  expect(() => matchAutomateModelSelector(models, { modelName: 'Swan' })).toThrow('No catalog model')
})
