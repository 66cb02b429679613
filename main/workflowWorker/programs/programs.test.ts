import { beforeEach, describe, expect, it, test, vi } from 'vitest'
import type { ClipboardContext } from '#shared/workflow'
import type { OpenedWindow } from '../protocol.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import type { Tool } from '../tools/index.ts'
import { programTools } from './index.ts'

const named = (name: Tool['name']): Tool => {
  const tool = programTools.find((one) => one.name === name)
  if (!tool) throw new Error(`No tool "${name}"`)
  return tool
}

describe('opening a program', () => {
  it.each<[OpenedWindow, answer: RegExp, isFailed?: boolean, isPending?: boolean]>([
    ['new', /^Opened "Notepad"\.$/],
    ['there', /open before.* write anything new in a new document/],
    ['late', /not in front yet/, undefined, true],
  ])('says of a window that is "%s" what can be done there', async (window, answer, isFailed, isPending) => {
    const host = { 'open-app': () => window, 'get-app-in-front': () => null }
    const given = await new ToolCaller({}, { host }).call(named('open_app'), { appName: 'Notepad' })
    const outcome = typeof given === 'string' ? { text: given } : given
    expect(outcome).toMatchObject({ text: expect.stringMatching(answer) })
    expect(outcome).toMatchObject({ ...(isFailed && { isFailed }), ...(isPending && { isPending }) })
  })

  it('suggests others when there is none of that name', async () => {
    const caller = new ToolCaller(
      {},
      {
        host: {
          'open-app': (name) => (name === 'Notepad' ? 'new' : null),
          'list-installed-apps': () => ['Notepad', 'Calculator'],
          'list-running-apps': () => ['b', 'a', 'b'],
          'get-app-in-front': () => ({ appName: 'Notepad' }),
        },
      },
    )
    expect(await caller.text(named('open_app'), { appName: ' Notepad ' })).toBe('Opened "Notepad".')
    expect(await caller.text(named('open_app'), { appName: 'Notpad' })).toBe(
      'Error: "Notpad" could not be opened. Did you mean Notepad?',
    )
    expect(await caller.text(named('get_running_app_names'))).toBe('a, b\nIn front: Notepad')
  })
})

test.each<[shortcut: string, keys: string[] | null]>([
  ['Ctrl+Shift+S', ['ctrl', 'shift', 's']],
  ['control + Page Down', ['ctrl', 'pagedown']],
  ['Enter', ['enter']],
  ['Ctrl++', ['ctrl', 'shift', '=']],
  ['ArrowUp', ['up']],
  ['hello world', null],
  ['mouse_left', null],
  ['', null],
])('"%s" presses %j', async (shortcut, keys) => {
  const press = vi.fn(() => true)
  const answer = await new ToolCaller({}, { host: { 'press-keys': press } }).text(
    named('keyboard_shortcut'),
    {
      shortcut,
    },
  )
  expect(press.mock.calls).toEqual(keys ? [[keys, undefined]] : [])
  expect(answer.startsWith('Error')).toBe(keys === null)
})

describe('a text for a program', () => {
  const callerWith = (isTaken: boolean) => {
    const arrived: string[] = []
    const take = (how: string) => (text: string) => {
      arrived.push(`${how} ${text.length}`)
      return isTaken
    }
    const host = { 'type-text': take('typed'), 'paste-text': take('pasted'), 'copy-text': take('copied') }
    return {
      arrived,
      caller: new ToolCaller(
        {},
        { host, earlier: [{ id: 's1', kind: 'observed', label: '', text: 'saved', createdAt: 0 }] },
      ),
    }
  }

  it('is typed, or pasted when it is long', async () => {
    const { caller, arrived } = callerWith(true)
    for (const length of [999, 1000]) await caller.text(named('type_text'), { text: 'x'.repeat(length) })
    expect(await caller.text(named('type_stored_content'), { contentRef: 's1' })).toBe('Typed 5 characters.')
    await caller.text(named('paste_content'))
    expect(arrived).toEqual(['typed 999', 'pasted 1000', 'typed 5', 'pasted 5'])
    expect(await caller.text(named('type_stored_content'), { contentRef: 's2' })).toContain(
      'no saved content',
    )
    expect(await caller.text(named('type_text'), { text: ' ' })).toBe('Error: Text to type cannot be empty.')
  })

  it('goes into no field that a program or a skill has forbidden, also not by single keys', async () => {
    const { caller, arrived } = callerWith(true)
    caller.settings = { ...caller.settings, blockedControls: ['To', 'Save'] }
    let field = 'To:'
    Object.assign(caller.host, {
      'get-app-in-front': () => ({ appName: 'Mail', field }),
      'press-keys': (keys: readonly string[]) => arrived.push(keys.join('+')) > 0,
    })
    const write = async () => [
      await caller.text(named('type_text'), { text: 'Ada' }),
      await caller.text(named('type_stored_content'), { contentRef: 's1' }),
      await caller.text(named('paste_content'), { contentRef: 's1' }),
      await caller.text(named('keyboard_shortcut'), { shortcut: 'a' }),
    ]
    for (const answer of await write()) expect(answer).toContain('Typing into "To:" isn\'t allowed')
    expect(arrived).toEqual([])
    await caller.text(named('keyboard_shortcut'), { shortcut: 'Tab' })
    field = 'Subject'
    await write()
    expect(arrived).toEqual(['tab', 'typed 3', 'typed 5', 'pasted 5', 'a'])
  })

  it('waits on the clipboard when it finds no place', async () => {
    const { caller, arrived } = callerWith(false)
    expect(await caller.call(named('type_text'), { text: 'abc' })).toEqual({
      text: 'Failed to type text. Text has been copied to the clipboard.',
      status: 'executing-type-focus-block',
    })
    expect(arrived).toEqual(['typed 3', 'copied 3'])
  })
})

test('what was copied is pasted next, and not what the assistant wrote before', async () => {
  let clipboard: ClipboardContext = { kind: 'empty' }
  const paste = vi.fn(() => true)
  const host = {
    'get-app-in-front': () => null,
    'read-clipboard': () => clipboard,
    'press-keys': () => {
      clipboard = { kind: 'text', text: 'selected' }
      return true
    },
    'paste-text': paste,
  }
  const written = { id: 'g1', kind: 'generated', label: '', text: 'written', createdAt: 0 } as const
  const caller = new ToolCaller({}, { host, earlier: [written] })
  for (const name of ['paste_content', 'copy_selection', 'paste_content'] as const)
    await caller.text(named(name))
  expect(paste.mock.calls.map(([text]: string[]) => text)).toEqual(['written', 'selected'])
})

describe('copying', () => {
  beforeEach(() => {
    vi.useFakeTimers().setTimerTickMode('nextTimerAsync')
    return () => vi.useRealTimers()
  })

  const copy = (before: ClipboardContext, after: ClipboardContext, selected: string | null = null) => {
    let clipboard = before
    const press = () => {
      setTimeout(() => {
        clipboard = after
      }, 100)
      return true
    }
    const host = {
      'get-app-in-front': () => ({ appName: 'notepad' }),
      'press-keys': press,
      'read-clipboard': () => clipboard,
      'read-selected-text': () => selected,
    }
    return new ToolCaller({}, { host }).text(named('copy_selection'))
  }

  it.each([null, 'ls -l'])(
    'presses nothing in a terminal, which tells its selection itself: %s',
    async (selected) => {
      const press = vi.fn()
      const host = {
        'get-app-in-front': () => ({ appName: 'xterm' }),
        'press-keys': press,
        'read-selected-text': () => selected,
      }
      const answer = await new ToolCaller({}, { host }).text(named('copy_selection'))
      expect(answer).toContain(selected ?? 'Nothing new was copied')
      expect(press).not.toHaveBeenCalled()
    },
  )

  it('gives the text that was selected, and never what was there before', async () => {
    const secret = { kind: 'text', text: 'password' } as const
    expect(await copy(secret, { kind: 'text', text: 'selected' })).toContain('\nselected\n')
    const path = { path: '/a', isDirectory: false }
    expect(await copy({ kind: 'empty' }, { kind: 'paths', paths: [path] })).toContain('\n/a\n')
    for (const selected of [null, '', 'other'])
      expect(await copy(secret, secret, selected)).toMatch(/^Error: Nothing new was copied/)
    const again = { kind: 'text', text: 'again' } as const
    expect(await copy(again, again, 'again ')).toContain('\nagain\n')
  })
})
