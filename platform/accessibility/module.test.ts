import { expect, test } from 'vitest'
import {
  type AccessibilityElement,
  ChangeEventType,
  type NativeResult,
  QueryType,
  Scope,
} from '#shared/accessibility'
import { buildScreenOutline } from '#shared/screen-summary'
import { eventually, testScreen } from './testing/screen.ts'

const screen = testScreen()

const dataOf = async <Data>(answer: NativeResult<Data> | Promise<NativeResult<Data>>): Promise<Data> => {
  const { data, errors } = await answer
  if (data === null || data === undefined) throw new Error(`Nothing found ${errors?.join() ?? ''}`)
  return data
}
const find = (name: string) =>
  dataOf(
    screen.module.getInteractiveElements(
      Scope.CurrentWindow,
      [QueryType.ExcludeIsOffScreen, QueryType.Name],
      ['true', name],
    ),
  )
const findOne = async (name: string): Promise<AccessibilityElement> => {
  const [element] = await eventually(`"${name}"`, async () => {
    const elements = await find(name)
    return elements.length === 1 && elements
  })
  if (!element) throw new Error(name)
  return element
}
const focused = () => dataOf(screen.module.getFocusedElement())
/** A program that has just started may not have said yet what is in its window. */
const focusedOf = (controlType: string) =>
  eventually(`The focus on ${controlType}`, async () => {
    const element = await focused()
    return element.controlType === controlType && element
  })
const question = (...buttons: string[]) =>
  screen.open(
    'Save changes?',
    'zenity',
    '--question',
    '--title=Save changes?',
    '--text=Not saved',
    ...buttons,
  )

test('a button is pressed by its name', async () => {
  const { ended } = await question('--ok-label=Save', '--cancel-label=Discard')
  expect(await find('Delete')).toEqual([])
  const button = await findOne('discard')
  expect(button).toMatchObject({ name: 'Discard', controlType: 'Button', appName: 'Zenity' })
  expect(await dataOf(screen.module.invokeElement(button))).toBe(true)
  expect(await ended).toBe('|1')
})

test('text goes into fields and into windows that show nothing of their inside', async () => {
  const typeTarget = async () => screen.module.getTypeTarget(await focused())
  await question()
  await focusedOf('Button')
  expect((await typeTarget()).data).toBeUndefined()

  const { ended } = await screen.open('Name', 'zenity', '--entry', '--title=Name', '--entry-text=Robin')
  const field = await focusedOf('Edit')
  expect(await dataOf(typeTarget())).toEqual(field)
  expect(await dataOf(screen.module.getElementText(field))).toBe('Robin')
  expect(await dataOf(screen.module.getSelectedText(Scope.CurrentApp))).toBe('Robin')

  // Taking the focus must not select the text, or the next key would replace it.
  await screen.do('xdotool', 'key', 'End', 'Tab')
  await focusedOf('Button')
  await dataOf(screen.module.focusElement(field))
  await dataOf(screen.module.focusElement(field))
  await screen.do('xdotool', 'type', '!')
  await screen.do('xdotool', 'key', 'Return')
  expect(await ended).toBe('Robin!|0')

  await screen.open('A terminal', 'xterm', '-title', 'A terminal')
  const terminal = await eventually('The terminal in focus', async () => {
    const element = await focused()
    return element.name === 'A terminal' && element
  })
  expect(terminal).toMatchObject({ controlType: 'Window', appName: 'XTerm' })
  expect(await dataOf(typeTarget())).toEqual(terminal)
})

test('a program that hangs is still known by its window', async () => {
  await question()
  await focusedOf('Button')
  process.kill(Number(await screen.do('xdotool', 'getactivewindow', 'getwindowpid')), 'SIGSTOP')
  expect(await focused()).toMatchObject({ name: 'Save changes?', controlType: 'Window' })
})

test('what the person does is told in its order', async () => {
  const told: string[] = []
  const { module } = screen
  await module.initializeAccessibilityAPI(false)
  await module.addChangeListener(ChangeEventType.App, Scope.Desktop, (_, { appName }) =>
    told.push(`app ${appName}`),
  )
  await module.addChangeListener(ChangeEventType.View, Scope.CurrentApp, (_, { name }) =>
    told.push(`view ${name}`),
  )
  await module.addFocusChangeListener(({ name, controlType }) => told.push(`focus ${controlType} ${name}`))
  await module.addMouseClickListener(({ name, controlType }) => told.push(`click ${controlType} ${name}`))
  const heard = (text: string) => expect.poll(() => told).toContain(text)

  await screen.open('One', 'xterm', '-title', 'One')
  await heard('focus Window One')
  await screen.do('xdotool', 'getactivewindow', 'set_window', '--name', 'Two')
  await heard('view Two')
  await question('--ok-label=Save', '--cancel-label=Discard')
  await heard('focus Button Save')
  await screen.do('xdotool', 'key', 'Tab', 'Tab')
  await heard('focus Button Discard')
  const [x = 0, y = 0] =
    /Position: (\d+),(\d+)/
      .exec(await screen.do('xdotool', 'search', '--name', 'Save changes', 'getwindowgeometry'))
      ?.slice(1)
      .map(Number) ?? []
  await screen.do('xdotool', 'mousemove', `${x + 100}`, `${y + 20}`, 'click', '1')
  await heard('click Text Not saved')
  // That the windows of the test before have gone may be told only now, before everything else.
  const since = told.slice(told.indexOf('app XTerm'))
  expect(since.filter((text) => /^(app|view)/.test(text))).toEqual(['app XTerm', 'view Two', 'app Zenity'])
})

test('a snapshot tells what is on the screen, and passwords stay hidden', async () => {
  await screen.open('Sign in', 'zenity', '--password', '--username', '--title=Sign in')
  await focusedOf('Edit')
  await screen.do('xdotool', 'type', 'robin')
  await screen.do('xdotool', 'key', 'Tab')
  await screen.do('xdotool', 'type', 'secret')
  const text = await eventually('Both fields filled', async () => {
    const nodes = await dataOf(screen.module.getScreenSnapshot(Scope.CurrentApp, 100))
    const { text } = buildScreenOutline(nodes)
    return text.includes('robin') && text.includes('(password) (focused)') && text
  })
  expect(text).toMatch(/field = "robin"\n.* field \(password\) \(focused\)/)
  expect(text).not.toContain('secret')
})

test('programs are found and closed by their name', async () => {
  const { ended } = await question()
  await screen.open('A terminal', 'xterm', '-title', 'A terminal')
  const open = await dataOf(screen.module.getOpenApps())
  expect(open.map(({ processName }) => processName)).toEqual(['XTerm', 'Zenity'])
  expect(await dataOf(screen.module.closeAppWindows('zenity'))).toBe(1)
  expect(await ended).toBe('|1')
  // The window goes a little after its program.
  await expect.poll(async () => (await dataOf(screen.module.getOpenApps())).length).toBe(1)
  expect(await dataOf(screen.module.closeAppWindows('zenity'))).toBe(0)
  const installed = await dataOf(screen.module.getInstalledApps())
  expect(installed).toContainEqual({ name: 'XTerm', path: 'debian-xterm.desktop' })
})
