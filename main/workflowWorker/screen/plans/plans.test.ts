import { beforeEach, describe, expect, it, onTestFinished, test, vi } from 'vitest'
import type { SnapshotNode } from '#shared/accessibility'
import { buildScreenOutline } from '#shared/screen-summary'
import { screenOf } from '#shared/screen-summary/testing'
import { programTools } from '../../programs/index.ts'
import { ToolCaller } from '../../testing/tool-caller.ts'
import { screenTools } from '../index.ts'
import { findPlanTarget } from './find-plan-target.ts'
import { countPlanActions, describePlanStep, type PlanTarget, uiPlanStepSchema } from './steps.ts'

const mail = `
Window "Mail"
  ToolBar "Top"
    Button "Send"
    Button "Send later"
    MenuItem "File"
    Edit "Search"
    Button "Reply"
    Button "Reply"
  Tree "Folders"
    TreeItem "Ada selected 3 unread" expanded
    TreeItem "Inbox [12] items"
    TreeItem "Support" expanded
    TreeItem "Inbox 4 unread"
    TreeItem "Shop" collapsed
    TreeItem "Inbox"
  List "Messages"
    ListItem "One"
    ListItem "Two"`

test.each<[PlanTarget, string | [name: string, ambiguous: number]]>([
  [{ name: 'send' }, ['Send', 0]],
  [{ name: 'Send l…' }, ['Send later', 0]],
  [{ name: 'later' }, ['Send later', 0]],
  [{ name: 'Reply', role: 'button' }, ['Reply', 1]],
  [{ role: 'menu' }, ['File', 0]],
  [{ role: 'button', name: 'File' }, ['File', 0]],
  [{ role: 'textbox' }, ['Search', 0]],
  [{ role: 'email', within: 'messages', nth: 2 }, ['Two', 0]],
  [{ name: 'Ada' }, ['Ada selected 3 unread', 0]],
  [{ name: 'Inbox', after: 'Support' }, ['Inbox 4 unread', 1]],
  [{ name: 'Inbox', after: 'inbox' }, ['Inbox [12] items', 2]],
  [{ role: 'button', after: 'Search' }, ['Reply', 1]],
  [{ name: 'Inbox', after: 'Shop' }, '"Shop" is collapsed: click it to expand it, then look after it again.'],
  [{ name: 'Inbox', after: 'Sales' }, 'nothing named "Sales" on screen to look after.'],
  [{ name: 'Reply', nth: 5 }, 'only 2 matches for control "Reply" on screen, so no #5'],
  [
    { name: 'Three', role: 'item', within: 'Messages' },
    'no item "Three" in "Messages" on screen. Controls there include: item "One", item "Two".',
  ],
  [{ name: 'x', within: 'Drafts' }, 'There is no section "Drafts". Controls there include: button "Send"'],
])('%j means %j', (target, expected) => {
  const refs = [...buildScreenOutline(screenOf(mail)).refs.values()]
  const found = findPlanTarget(refs, target)
  if (typeof expected === 'string') expect('error' in found && found.error).toContain(expected)
  else expect('target' in found && [found.target.name, found.ambiguous]).toEqual(expected)
})

test('folders of the same name in a dialog are told apart by the person’s words, never guessed', () => {
  const dialog = screenOf(
    `Window "Mail"\n  Window "Move to"\n    TreeItem "Inbox"\n    TreeItem "Inbox 2 unread"`,
  )
  const found = findPlanTarget([...buildScreenOutline(dialog).refs.values()], { name: 'Inbox' })
  expect('error' in found && found.error).toContain('2 tree items are named "Inbox". Say which with after')
})

const forEach = (step: object, ...steps: object[]) =>
  Object.fromEntries([...Object.entries({ do: 'for_each', ...step }), ['then', steps]])

test('a plan is measured and described before it runs', () => {
  const steps = [
    { do: 'open_app', app: 'Mail' },
    forEach({ within: 'Messages' }, { do: 'read' }, { do: 'press', keys: 'Escape' }),
    { do: 'type', text: 'x'.repeat(50), name: 'To', role: 'field', nth: 2 },
  ].map((step) => uiPlanStepSchema.parse(step))
  expect(countPlanActions(steps)).toBe(17)
  expect(steps.map(describePlanStep)).toEqual([
    'open Mail',
    'for each of the first 5 matches for item in "Messages"',
    `type "${'x'.repeat(40)}" into field "To" (#2)`,
  ])
})

describe('a plan', () => {
  let screen: readonly SnapshotNode[]
  let pressed: string[]
  let caller: ToolCaller

  beforeEach(() => {
    vi.useFakeTimers().setTimerTickMode('nextTimerAsync')
    screen = screenOf(mail)
    pressed = []
    caller = new ToolCaller(
      { disableButtonNames: ['Send later'] },
      {
        tools: [...screenTools, ...programTools],
        host: {
          'get-app-in-front': () => ({ appName: 'Editor' }),
          'read-screen': () => screen,
          'press-element': ({ name }) => pressed.push(name) > 0,
          'press-named': () => ({ count: 0, success: false, choices: [] }),
          'press-keys': (keys) => pressed.push(keys.join('+')) > 0,
          'focus-element': ({ name }) => pressed.push(`focus ${name}`) > 0,
          'type-text': (text) => pressed.push(text) > 0,
        },
      },
    )
    caller.screen.appChanged({ appName: 'Editor', title: 'Mail' })
    return () => vi.useRealTimers()
  })

  const run = (...steps: object[]) => {
    const tool = screenTools.find(({ name }) => name === 'run_ui_plan')
    return tool ? caller.text(tool, { steps }) : ''
  }

  it('does everything in one go and tells what it did, read and sees', async () => {
    const report = await run(
      { do: 'click', name: 'Reply' },
      { do: 'type', role: 'field', text: 'Ada', submit: true, expect: { title: 'mail', shows: 'two' } },
      forEach({ within: 'Messages', limit: 5 }, { do: 'read', section: 'Messages' }),
    )
    expect(pressed).toEqual(['Reply', 'focus Search', 'Ada', 'enter', 'One', 'Two'])
    expect(report).toContain('1. click control "Reply": Clicked e5 "Reply". (the first of 2 matches)')
    expect(report).toContain('\n3. there were only 2 items.\n')
    expect(report).toContain('[2] Item 2 "Two": - One\n- Two')
    expect(report).toContain('Screen: Editor — "Mail"')
    expect(report).not.toMatch(/^Error/)
  })

  it('knows the controls by the refs of the outline before it', async () => {
    const look = screenTools.find(({ name }) => name === 'get_all_interactive_elements')
    if (look) await caller.text(look, {})
    screen = screen.filter(({ name }) => name !== 'Send')
    await run(
      { do: 'click', name: 'One' },
      { do: 'type', ref: 'e4', text: 'Ada' },
      { do: 'click', ref: '[e3]' },
    )
    expect(pressed).toEqual(['One', 'focus Search', 'Ada', 'File'])
    expect(await run({ do: 'type', ref: 'e99', text: 'Ada' })).toContain('there is no e99 on the screen')
  })

  it('types only where it was told to', async () => {
    const look = screenTools.find(({ name }) => name === 'get_all_interactive_elements')
    if (look) await caller.text(look, {})
    await run(
      { do: 'type', after: 'File', text: 'Ada' },
      forEach({ within: 'Messages', limit: 1 }, { do: 'type', field: '[e4]', name: null, text: 'Bob' }),
    )
    expect(pressed).toEqual(['focus Search', 'Ada', 'One', 'focus Search', 'Bob'])
  })

  it.each([
    { do: 'open_app', app: 'Word' },
    { tool: 'open_app', args: { appName: 'Word' } },
  ])('types nothing into the program before while %j takes its time', async (step) => {
    Object.assign(caller.host, { 'open-app': () => 'late' })
    const name = 'do' in step ? 'run_ui_plan' : 'run_ui_steps'
    const type = { do: 'type', tool: 'type_text', text: 'Ada', args: { text: 'Ada' } }
    const tool = screenTools.find((one) => one.name === name)
    expect(tool && (await caller.text(tool, { steps: [step, type] }))).toContain('not in front yet')
    expect(pressed).toEqual([])
  })

  it.each([
    [{ do: 'click', label: 'Reply' }, 'step 2 (click control) failed: Error: it names no control'],
    [{ do: 'for_each', ref: 'e2' }, 'failed: e2 is one control'],
    [{ do: 'click', name: 'Drafts' }, 'step 2 (click control "Drafts") failed: Error: no control "Drafts"'],
    [{ do: 'click', name: 'Send later' }, 'Clicking "Send later" is disabled'],
    [{ do: 'wait', expect: { title: 'Compose' } }, 'ran, but the window is "Mail", not "Compose".'],
    [{ do: 'for_each', role: 'slider' }, 'failed at item 1: no slider'],
  ])('stops where %j can’t be done, and shows the screen', async (step, why) => {
    const report = await run({ do: 'click', name: 'Send' }, step, { do: 'click', name: 'Reply' })
    expect(report).toMatch(/^Error: It stopped: step 2/)
    expect(report).toContain(why)
    expect(report).toContain('[e1] button "Send"')
    expect(pressed).toEqual(['Send'])
  })

  it('reads nothing where an organization forbids it', async () => {
    caller.settings = {
      ...caller.settings,
      automationRules: [{ ruleType: 'Block', appOrDomainName: 'editor' }],
    }
    const report = await run({ do: 'read' })
    expect(report).toContain('blocked by the organization')
    expect(report).toContain('\nNow in Editor — "Mail".\n')
    expect(report).not.toContain('Send')
  })
})

test('a plan pastes nothing when nothing was copied', async () => {
  vi.useFakeTimers().setTimerTickMode('nextTimerAsync')
  onTestFinished(() => void vi.useRealTimers())
  const paste = vi.fn(() => true)
  const text = {
    id: 's1',
    kind: 'observed',
    label: 'salaries.txt',
    text: 'Ada: 90,000',
    createdAt: 0,
  } as const
  const host = {
    'get-app-in-front': () => ({ appName: 'Mail' }),
    'read-screen': () => [],
    'read-clipboard': () => ({ kind: 'empty' }) as const,
    'read-selected-text': () => '',
    'press-keys': () => true,
    'paste-text': paste,
  }
  const caller = new ToolCaller({}, { tools: programTools, earlier: [text], host })
  const steps = ['copy_selection', 'paste_content'].map((tool) => ({ tool, args: {} }))
  const [runSteps] = screenTools.filter(({ name }) => name === 'run_ui_steps')
  if (runSteps) await caller.text(runSteps, { steps })
  expect(paste).not.toHaveBeenCalled()
})
