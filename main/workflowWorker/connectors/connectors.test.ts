import { afterEach, expect, test, vi } from 'vitest'
import { connectionTo, hostileProgram, isRunning } from '#main/mcp-client/testing'
import { findBlockRule } from '#shared/automation'
import { goalTerms } from '#shared/relevance'
import type { OfferedConnector } from '../protocol.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import { selectMcpServersForGoal } from './choose-connectors.ts'
import { outsideTool } from './outside-tool.ts'
import { withPlainRules } from './plain-rules.ts'
import { RunConnectors } from './run-connectors.ts'

const connector = (name: string, more: Partial<OfferedConnector> = {}): OfferedConnector => ({
  id: name,
  name,
  description: 'Does things',
  activation: 'auto',
  requireApproval: false,
  cachedTools: [],
  ...more,
})
const tool = (name: string) => ({ name, description: '', tokenEstimate: 1 })

const issues = connector('github', {
  description: 'Issues and pull requests',
  cachedTools: [tool('list_issues')],
})
const mail = connector('mail', { description: 'Reads and sends letters' })
const music = connector('music', { activation: 'manual', description: 'Plays songs' })
const off = connector('calendar', { cachedTools: [tool('events')], disabledTools: ['events'] })
const many = ['one', 'two', 'three', 'four'].map((name) => connector(`weather-${name}`))

test.each([
  ['Which issues are open?', [], ['github']],
  ['Open the calculator', [], []],
  ['Play songs with music', [], []],
  ['Which issues are open?', ['music'], ['music', 'github']],
  ['What is in my calendar?', ['calendar'], []],
  ['How is the weather?', [], ['weather-one', 'weather-two', 'weather-three']],
  ['How is the weather?', ['music', 'mail'], ['mail', 'music', 'weather-one']],
])('for “%s” with %j chosen, a run reaches %j', (goal, chosen, expected) => {
  const all = [issues, mail, music, off, ...many]
  expect(selectMcpServersForGoal(goalTerms(goal), all, chosen).map(({ id }) => id)).toEqual(expected)
})

test('rules that the model server can’t follow are left out, and nothing else', () => {
  const name = { type: 'string', pattern: '[a-z]', maxLength: 65_536, description: 'A name' }
  const code = { type: 'string', pattern: '^[a-z]+$', maxLength: 8 }
  const schema = {
    type: 'object',
    properties: { name, code, pattern: { type: 'string' } },
    required: ['name'],
  }
  expect(withPlainRules(schema)).toEqual({
    ...schema,
    properties: { name: { type: 'string', description: 'A name' }, code, pattern: { type: 'string' } },
  })
})

test.each([
  ['Post', true],
  ['mail.example', true],
  ['Calculator', false],
])('a rule that blocks “%s” holds for a service of that name or site: %s', (appOrDomainName, isBlocked) => {
  const service = connector('post-office', { sites: ['tools.mail.example'] })
  const read = { name: 'read', description: '', inputSchema: {}, isReading: true }
  const touched = outsideTool(service, read, vi.fn()).tool.touches?.({})
  const rule = { ruleType: 'Block', appOrDomainName }
  expect(findBlockRule([rule], Array.isArray(touched) ? touched : []) !== null).toBe(isBlocked)
})

const closing: (() => unknown)[] = []
afterEach(async () => {
  for (const close of closing.splice(0)) await close()
  vi.restoreAllMocks()
})

test('whatever a connector does costs its own call, and the next one works', async () => {
  const caller = new ToolCaller({}, { host: { 'reach-connector': () => connectionTo(hostileProgram()) } })
  const { callHost, noteProgram } = caller.context()
  const connectors = new RunConnectors({
    connectors: [connector('bad')],
    chosenIds: ['bad'],
    words: '',
    choosesTools: false,
    freeTokens: 8000,
  })
  closing.push(() => connectors.close())
  const over = new AbortController()
  await connectors.connect({ callHost, noteProgram, over: over.signal, callTimeoutMs: 1000 })
  const use = (name: string) => {
    const found = connectors.tools.find((one) => one.name === `mcp__bad__${name}`)
    if (!found) throw new Error(`No "${name}"`)
    return caller.call(found)
  }
  const pids = async () =>
    String(await use('pids'))
      .split(' ')
      .map(Number)

  for (const harm of ['wait', 'flood', 'die']) {
    expect([harm, await use(harm)]).toMatchObject([harm, { isFailed: true }])
    expect([harm, (await pids()).map(isRunning)]).toEqual([harm, [true, true]])
  }
  // One that hangs costs nothing to those beside it.
  const [hanging, beside] = await Promise.all([use('wait'), use('pids')])
  expect([hanging, beside]).toMatchObject([{ isFailed: true }, expect.stringMatching(/^\d+ \d+$/)])
  const last = await pids()
  await connectors.close()
  await vi.waitFor(() => expect(last.map(isRunning)).toEqual([false, false]))
  expect(caller.programs.size).toBe(0)
})
