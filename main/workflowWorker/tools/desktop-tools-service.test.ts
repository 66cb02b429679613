import { expect, test, vi } from 'vitest'
import { z } from 'zod'
import { ToolCaller } from '../testing/tool-caller.ts'
import { DesktopToolsService } from './desktop-tools-service.ts'
import { RunMemory } from './run-memory.ts'
import { defineTool, failed, harmless, nothing } from './tool.ts'

test('an organization’s rule holds at once, before anybody is asked, and only where it applies', async () => {
  const run = vi.fn(async () => 'Clicked.')
  const tool = defineTool({
    name: 'click_element',
    input: z.object({}),
    acts: () => [{ does: 'run', target: 'Mail' }],
    brings: 'nothing',
    touches: () => 'program in front',
    run,
  })
  const caller = new ToolCaller({})
  const tell = vi.fn()
  const approve = vi.fn(async () => [{ type: 'approve' } as const])
  const tools = new DesktopToolsService({
    over: caller.control.signal,
    memory: new RunMemory([], { words: '', places: [] }),
    tools: [tool],
    shorten: (text) => text,
    tell,
    createContext: (callId, notes) => ({ ...caller.context(notes), callId }),
    approve,
  })
  let calls = 0
  const click = async () => {
    const id = `${++calls}`
    tools.prepare([{ id, name: 'click_element', args: {} }])
    return (await tools.runAll().get(id))?.content
  }
  caller.screen.appChanged({ appName: 'Mail' })
  expect(await click()).toBe('Clicked.')
  caller.settings = {
    ...caller.settings,
    automationRules: [{ ruleType: 'Block', appOrDomainName: ' Mail', rulePrompt: 'No letters' }],
  }
  expect(await click()).toBe(
    'Error: ORGANIZATION_RESTRICTION - Cannot "Click an element", interacting with "mail" is blocked by the organization. The rule says: "No letters". Use respond_to_user to tell the user that their organization\'s policy blocked this step, quoting the rule, and that their organization admin can change it. Do not retry it or ask the user for a different file or location.',
  )
  expect(tell.mock.lastCall).toEqual([
    {
      status: 'executing-org-block',
      toolName: 'click_element',
      toolCallId: '2',
      message: JSON.stringify({
        toolName: 'Click an element',
        appOrDomain: 'mail',
        rulePrompt: 'No letters',
      }),
    },
  ])
  expect([approve.mock.calls.length, run.mock.calls.length]).toEqual([1, 1])
  caller.screen.appChanged({ appName: 'Notes' })
  expect(await click()).toBe('Clicked.')
})

test('a step of another call is asked about like any other, and nothing of it is done without a yes', async () => {
  const caller = new ToolCaller({})
  const done: unknown[] = []
  const inner = defineTool({
    name: 'keyboard_shortcut',
    input: z.object({ shortcut: z.string() }),
    touches: nothing,
    acts: () => [{ does: 'run', target: 'XTerm', appName: 'XTerm' }],
    brings: 'nothing',
    run: async ({ shortcut }, { agreedApp }) => `Pressed ${done.push([shortcut, agreedApp])}.`,
  })
  const outer = defineTool({
    name: 'run_ui_plan',
    input: z.object({ keys: z.array(z.string()) }),
    touches: nothing,
    acts: harmless,
    brings: 'nothing',
    run: async ({ keys }, { callTool }) => {
      const steps = []
      for (const shortcut of keys) steps.push(await callTool('keyboard_shortcut', { Shortcut: shortcut }))
      return steps.map(({ text, isFailed }) => `${isFailed}: ${text}`).join('\n')
    },
  })
  const decisions = [{ type: 'approve' as const }, { type: 'reject' as const }]
  const tools = new DesktopToolsService({
    over: caller.control.signal,
    memory: new RunMemory([], { words: '', places: [] }),
    tools: [inner, outer],
    shorten: (text) => text,
    tell: () => undefined,
    createContext: (callId, notes) => ({ ...caller.context(notes), callId }),
    approve: async () => decisions.splice(0, 1),
  })
  tools.prepare([{ id: '1', name: 'run_ui_plan', args: { keys: ['Enter', 'F5'] } }])
  expect((await tools.runAll().get('1'))?.content).toMatch(/^false: Pressed 1\.\ntrue: The user rejected/)
  expect(done).toEqual([['Enter', 'XTerm']])
})

test('calls of one turn that change something wait for each other, while others read side by side', async () => {
  const caller = new ToolCaller({})
  const events: string[] = []
  const work = async (name: string) => {
    events.push(`${name} >`)
    await new Promise((resolve) => setTimeout(resolve, 10))
    events.push(`${name} <`)
    return 'Done.'
  }
  const input = z.object({ name: z.string() })
  const run = ({ name }: { name: string }) => work(name)
  const tools = new DesktopToolsService({
    over: caller.control.signal,
    memory: new RunMemory([], { words: '', places: [] }),
    tools: [
      defineTool({ name: 'read_user_file', input, touches: nothing, acts: harmless, brings: 'nothing', run }),
      defineTool({ name: 'edit_user_file', input, touches: nothing, acts: harmless, brings: 'nothing', run }),
    ],
    shorten: (text) => text,
    tell: () => undefined,
    createContext: (callId, notes) => ({ ...caller.context(notes), callId }),
    approve: async () => [],
  })
  const names = ['read_user_file', 'read_user_file', 'edit_user_file', 'edit_user_file', 'read_user_file']
  tools.prepare(names.map((name, index) => ({ id: `${index}`, name, args: { name: `${index}` } })))
  await Promise.all(tools.runAll().values())
  expect(events.join(', ')).toBe('0 >, 1 >, 0 <, 1 <, 2 >, 2 <, 3 >, 3 <, 4 >, 4 <')
})

test('whether a call failed is told by its tool, not by the words of its answer', async () => {
  const caller = new ToolCaller({})
  const tell = vi.fn()
  const answers = ['Error 404 is the most frequent one in this log.', failed('Access denied for project X.')]
  const tools = new DesktopToolsService({
    over: caller.control.signal,
    memory: new RunMemory([], { words: '', places: [] }),
    tools: [
      defineTool({
        name: 'get_installed_apps',
        input: z.object({ at: z.number() }),
        touches: nothing,
        acts: harmless,
        brings: 'nothing',
        run: async ({ at }) => answers[at] ?? '',
      }),
    ],
    shorten: (text) => text,
    tell,
    createContext: (callId, notes) => ({ ...caller.context(notes), callId }),
    approve: async () => [],
  })
  tools.prepare([0, 1].map((at) => ({ id: `${at}`, name: 'get_installed_apps', args: { at } })))
  await Promise.all(tools.runAll().values())
  const ends = tell.mock.calls
    .map(([status]) => status)
    .filter(({ status }) => status === 'executing-complete')
  expect(ends.map(({ isFailed = false }) => isFailed)).toEqual([false, true])
})

test('a call that the person did not allow ends as declined, without what the model is told of it', async () => {
  const caller = new ToolCaller({})
  const tell = vi.fn()
  const run = vi.fn(async () => 'Done.')
  const tools = new DesktopToolsService({
    over: caller.control.signal,
    memory: new RunMemory([], { words: '', places: [] }),
    tools: [
      defineTool({
        name: 'run_command',
        input: z.object({ command: z.string() }),
        touches: nothing,
        acts: ({ command }) => [{ does: 'run', target: command }],
        brings: 'nothing',
        run,
      }),
    ],
    shorten: (text) => text,
    tell,
    createContext: (callId, notes) => ({ ...caller.context(notes), callId }),
    approve: async () => [{ type: 'reject' }],
  })
  tools.prepare([{ id: '1', name: 'run_command', args: { command: 'ls' } }])
  expect((await tools.runAll().get('1'))?.content).toMatch(/^The user rejected/)
  expect(run).not.toHaveBeenCalled()
  const end = tell.mock.lastCall?.[0]
  expect(end).toMatchObject({ status: 'executing-complete', isFailed: true, isDeclined: true })
  expect(end).not.toHaveProperty('resultSummary')
})
