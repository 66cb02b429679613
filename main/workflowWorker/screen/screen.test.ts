import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { SnapshotNode } from '#shared/accessibility'
import { screenOf } from '#shared/screen-summary/testing'
import { programTools } from '../programs/index.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import type { Tool } from '../tools/index.ts'
import { screenTools } from './index.ts'

const named = (name: Tool['name']): Tool => {
  const tool = [...screenTools, ...programTools].find((one) => one.name === name)
  if (!tool) throw new Error(`No tool "${name}"`)
  return tool
}

let nodes: readonly SnapshotNode[] | null
/** What was pressed, focused and typed. */
let done: string[]
let isThere: boolean
let marked: { name: string; automationId: string }[]
let caller: ToolCaller

beforeEach(() => {
  vi.useFakeTimers().setTimerTickMode('nextTimerAsync')
  nodes = screenOf('Window "Letter"\n  Button "Save"\n  Button id=x\n  Button "Delete all"\n  Edit "To"')
  done = []
  isThere = true
  marked = []
  caller = new ToolCaller(
    { disableButtonNames: ['delete'] },
    {
      host: {
        'get-app-in-front': () => ({ appName: 'Editor' }),
        'read-screen': () => nodes,
        'list-control-names': () => ['OK', 'Cancel'],
        'list-marked-controls': () => marked,
        'press-element': ({ name, automationId }) => isThere && done.push(name || `#${automationId}`) > 0,
        'press-named': (name) => {
          const choices =
            name === 'Reply' ? [1, 2].map((id) => ({ name, automationId: id > 1 ? 'b' : '' })) : []
          marked = choices
          const count = name === 'Save' ? 1 : choices.length
          return { count, success: count === 1 && done.push(`${name} by name`) > 0, choices }
        },
        'press-marked': (index) => done.push(`number ${index}`) > 0,
        'focus-element': ({ name }) => isThere && done.push(`focus ${name}`) > 0,
        'type-text': (text) => done.push(text) > 0,
        'press-keys': () => true,
      },
    },
  )
  caller.screen.appChanged({ appName: 'Editor', title: 'Letter' })
  return () => vi.useRealTimers()
})

const use = (name: Tool['name'], args = {}) => caller.text(named(name), args)
const look = () => use('get_all_interactive_elements')

describe('a click', () => {
  beforeEach(look)

  it.each([
    [{ ref: 'e1' }, 'Clicked e1 "Save".', ['Save']],
    [{ ref: '[e2]' }, 'Clicked e2 "#x".', ['#x']],
    [{ elementName: ' Save ' }, 'Clicked "Save".', ['Save by name']],
    [{ ref: 'e9' }, 'Error: There is no control e9 on the last screen outline.', []],
    [{}, 'Error: Give the ref of a control', []],
    [{ elementName: 'Send' }, 'Element "Send" not found in Editor — "Letter".', []],
    [{ elementName: 'Reply' }, 'Multiple elements (2) match "Reply": 1. Reply, 2. Reply [id=b].', []],
  ])('on %j says "%s"', async (args, answer, pressed) => {
    expect(await use('click_element', args)).toContain(answer)
    expect(done).toEqual(pressed)
  })

  it('chooses among several by number', async () => {
    expect(await use('click_element_by_index', { index: 2 })).toContain('Error')
    await use('click_element', { elementName: 'Reply' })
    expect(await use('click_element_by_index', { index: 2 })).toBe('Clicked 2 "Reply".')
    expect(done).toEqual(['number 2'])
  })

  it('never reaches a button that the person keeps to themselves', async () => {
    marked = [{ name: 'Delete all', automationId: '' }]
    for (const args of [{ ref: 'e3' }, { elementName: 'DELETE-all' }, { elementName: '1' }])
      expect(await caller.call(named('click_element'), args)).toMatchObject({
        status: 'executing-destructive-block',
      })
    expect(await caller.call(named('click_element_by_index'), { index: 1 })).toMatchObject({
      details: { elementName: 'Delete all' },
    })
    expect(done).toEqual([])
  })

  it('tells what came of it, and finds a control again by its name', async () => {
    isThere = false
    setTimeout(() => caller.screen.viewChanged({ title: 'Save as' }), 300)
    expect(await use('click_element', { ref: 'e1' })).toBe(
      'Clicked "Save". The window is now "Save as" (a new window or dialog may have opened).',
    )
  })

  it('presses no other control that has come of the one that the model saw', async () => {
    nodes = screenOf('Window "Shop"\n  Button "Next"')
    await look()
    expect(await use('click_element', { ref: 'e1' })).toBe('Clicked e1 "Next".')
    expect(await use('click_element', { ref: 'e1' })).toBe('Clicked e1 "Next".')
    nodes = screenOf('Window "Shop"\n  Button "Buy"')
    expect(await use('click_element', { ref: 'e1' })).toContain('Error: e1 "Next" is "Buy" now.')
    expect(done).toEqual(['Next', 'Next'])
    await look()
    await use('keyboard_shortcut', { shortcut: 'Enter' })
    nodes = screenOf('Window "Shop"\n  Button "Pay"')
    expect(await use('click_element', { ref: 'e1' })).toContain('Error: e1 "Buy" is "Pay" now.')
  })

  it('presses no other control than the one that the person was asked about', async () => {
    nodes = screenOf('Window "Shop"\n  Button "Send"')
    await look()
    nodes = screenOf('Window "Shop"\n  Button "Delete"')
    const agreed = { ...caller.context(), agreedApp: 'Editor' }
    expect(await named('click_element').run({ ref: 'e1' }, agreed)).toMatchObject({
      text: expect.stringContaining('Error: e1 "Send" is "Delete" now.'),
    })
    expect(done).toEqual([])
  })

  it('stays in the program that was looked at', async () => {
    caller.screen.appChanged({ appName: 'Mail' })
    expect(await use('click_element', { ref: 'e1' })).toContain('e1 belongs to Editor, but Mail is in front')
    expect(await use('type_text', { ref: 'e4', text: 'Ada' })).toContain('Error')
    expect(done).toEqual([])
  })
})

it('types into the field that is named, or not at all', async () => {
  await look()
  expect(await use('type_text', { ref: 'e4', text: 'Ada' })).toBe('Typed 3 characters.')
  isThere = false
  expect(await use('type_text', { ref: 'e4', text: 'Ada' })).toContain('Could not put the cursor in e4 "To".')
  expect(await use('type_text', { ref: 'e7', text: 'Ada' })).toContain('There is no field e7')
  expect(done).toEqual(['focus To', 'Ada'])
})

describe('the screen', () => {
  it('is told by names where it can’t be read, and old refs mean nothing then', async () => {
    await look()
    nodes = null
    expect(await look()).toBe(
      '2 interactive elements in Editor — "Letter" (this app could not be read in detail, so there are no refs: click by exact name):\nOK, Cancel',
    )
    expect(await use('click_element', { ref: 'e1' })).toContain('There is no control')
  })

  it('waits for a page that still loads', async () => {
    const page = (name: string) =>
      screenOf(`Window "Web"\n  Document "${name}"\n    Text "a"\n    Text "b"\n    Text "c"`, 'Firefox')
    nodes = page('Loading')
    setTimeout(() => {
      nodes = page('News')
    }, 1000)
    expect(await look()).toContain('## Page "News"')
    nodes = page('Loading')
    expect(await look()).toMatch(/^The page is still loading;/)
  })

  it.each(['get_all_interactive_elements', 'read_screen_text'] as const)(
    'may show nothing yet when it is asked for with %s',
    async (tool) => {
      const letter = nodes
      nodes = null
      setTimeout(() => {
        nodes = letter
      }, 1000)
      expect(await use(tool)).toContain('"Letter"')
    },
  )

  it('is read in pages, which are kept as one text', async () => {
    nodes = screenOf(`Window "Book"\n  Group "Chapter"\n    Text "${'word '.repeat(1500)}"\n  Text "End"`)
    const first = await use('read_screen_text', { section: 'chapter' })
    expect(first).toMatch(/^Text in Editor — "Book" — "chapter":\nword/)
    const [, from] = /from=(\d+) and the same section to read on\.$/.exec(first) ?? []
    const second = await use('read_screen_text', { section: 'chapter', from })
    expect(second).not.toContain('to read on')
    expect(caller.notes.flatMap(({ saved }) => saved.map(({ text }) => text.length))).toEqual([7499])
    expect(await use('read_screen_text', { section: 'Index' })).toMatch(/^There is no part .*"Index"/)
  })
})
