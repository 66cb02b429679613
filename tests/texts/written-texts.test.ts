import { spawn } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { text as textOf } from 'node:stream/consumers'
import { chromium, type Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { TextTaskRequest } from '#shared/text-tasks'
import { createModule } from '../../platform/accessibility/module.ts'
import type { PracticeModel } from '../../platform/llama-server/practice-model.ts'
import { eventually, Norvanta, offerModels, openLetter } from '../harness/index.ts'

const sentence = 'Dear Ada, 你好 😀 – thank you for the lovely evening.'
const letter = `${sentence} ${'We talked and laughed until late. '.repeat(30)}Yours`
const greeting = 'Hello again'
const paragraphs = 'Dear Bob,\n\nsee you at ten.\nBring the tea!\n\nAda'
const endless = 'and so on '.repeat(20_000)

/** The model waits in the middle of the letter until there is this file. */
const modelsWith = (isReading: string): readonly PracticeModel[] => [
  {
    name: 'Practice',
    rules: [
      { when: 'a letter', says: letter, wordDelayMs: 5, pause: { after: 20, until: isReading } },
      { when: 'endless', says: endless, wordDelayMs: 2 },
      { when: 'silence', delayMs: 3_600_000 },
      { when: 'killed', says: 'This is where it', wordDelayMs: 5, breaksAfter: 3, killed: 'SIGKILL' },
      { when: 'crash', exits: 1 },
      { when: 'compute', fails: { status: 500, message: 'Compute error.' } },
      { when: 'paragraphs', says: paragraphs, wordDelayMs: 5 },
      { when: 'notes on one section', says: 'A note. ' },
      { says: greeting },
    ],
  },
  { name: 'Refuses its cache', rules: [], start: [{ cacheType: 'f16', exits: 1 }] },
]

/** What the main window has heard of texts, oldest first. */
type Heard = readonly (readonly [message: string, payload: unknown])[]

const listen = (page: Page) =>
  page.evaluate(() => {
    const heard: [string, unknown][] = []
    Object.assign(window, { heard })
    for (const message of ['started', 'result', 'stopped', 'failed'])
      window.norvanta?.on(`text-tasks-${message}`, (payload) => heard.push([message, payload]))
  })

/** Opens a chat in which Enter sends what stands in the field. */
const openChat = async (norvanta: Norvanta) => {
  const chat = join(norvanta.folder, 'chat.html')
  writeFileSync(
    chat,
    `<title>Chat</title><textarea aria-label="Message" rows="9" autofocus></textarea><ol></ol><script>
    const [field, sent] = document.querySelectorAll('textarea, ol')
    field.onkeydown = (event) => {
      if (event.key !== 'Enter' || event.shiftKey) return
      event.preventDefault()
      sent.append(Object.assign(document.createElement('li'), { textContent: field.value }))
      field.value = ''
    }
  </script>`,
  )
  const browser = await chromium.launchPersistentContext(join(norvanta.folder, 'chat'), {
    executablePath: '/usr/bin/chromium',
    headless: false,
    args: ['--no-sandbox', '--force-renderer-accessibility', `--app=file://${chat}`],
    env: { ...process.env, ...norvanta.screen },
  })
  const page = browser.pages()[0] ?? (await browser.waitForEvent('page'))
  const reader = createModule({ ...process.env, ...norvanta.screen })
  await eventually('Its field', async () => {
    await norvanta.onScreen('wmctrl', '-a', 'Chat').catch(() => undefined)
    return (await reader.getFocusedElement()).data?.name === 'Message'
  })
  await reader.clearResources()
  return {
    field: page.getByLabel('Message'),
    sent: () => page.getByRole('listitem').allTextContents(),
    close: () => browser.close(),
  }
}

test('A model writes into the program that the person works in, whatever becomes of its server', async () => {
  const norvanta = await Norvanta.install()
  const isReading = join(norvanta.folder, 'reading')
  const models = modelsWith(isReading)
  try {
    await norvanta.start()
    const page = await norvanta.window()
    await page.getByRole('link', { name: 'Create Account' }).waitFor()
    await listen(page)
    const send = (channel: string, payload?: unknown) =>
      page.evaluate(([name, value]) => window.norvanta?.send(name as string, value), [channel, payload])
    const heard = () => page.evaluate(() => (window as unknown as { heard: Heard }).heard)
    await send('accessibility-initialize')
    await offerModels(norvanta, page, models)

    const env = { ...process.env, ...norvanta.screen, LC_ALL: 'C.UTF-8' }
    const { text: typed } = await openLetter(norvanta)
    const workIn = (title: string, program: string) =>
      eventually(`${title} in front`, async () => {
        await norvanta.onScreen('wmctrl', '-a', title).catch(() => undefined)
        const app = await page.evaluate(() => window.norvanta?.invoke('accessibility-current-app'))
        return app && (app as { appName: string }).appName === program
      })
    let place: [title: string, program: string] = ['Letter', 'XTerm']
    let count = 0
    /** Asks for a text; gives how it ended once that is known. */
    const ask = async (content: string, more: Partial<TextTaskRequest> = {}) => {
      await workIn(...place)
      const before = (await heard()).length
      await send('text-tasks-generate', { messages: [{ role: 'user', content }], ...more })
      count++
      return () =>
        eventually(`The end of text ${count}, "${content.slice(0, 20)}"`, async () => {
          const since = (await heard()).slice(before)
          return since.find(([message]) => ['result', 'stopped', 'failed'].includes(message))
        })
    }
    let greetings = 0
    const works = async () => {
      const end = await ask('hello')
      expect(await end()).toMatchObject(['result', { text: greeting }])
      greetings++
      await eventually('The greeting', () => typed().split(greeting).length - 1 === greetings)
    }

    const end = await ask('Write a letter')
    await eventually('Its first words, before the last are written', () => typed().startsWith('Dear Ada'))
    expect((await heard()).map(([message]) => message)).not.toContain('result')
    writeFileSync(isReading, '')
    expect(await end()).toMatchObject([
      'result',
      { text: letter, taskType: 'generate', model: 'Practice.gguf' },
    ])
    await eventually('The last word', () => typed().endsWith('Yours'))
    expect(typed()).toBe(letter)

    const stopped = await ask('Write something endless')
    await eventually('Some of it', () => typed().length > letter.length + 200)
    await send('text-tasks-stop')
    expect(await stopped()).toEqual(['stopped', undefined])
    // The person's next key comes behind all that was pressed before, however late that arrives.
    await norvanta.onScreen('xdotool', 'key', 'x')
    await eventually('Their next key', () => typed().includes('x', letter.length))
    const length = typed().indexOf('x', letter.length) + 1
    await works()
    // A piece of a few characters may have been on its way to the keyboard.
    expect(typed().length - length - greeting.length, 'After the stop').toBeLessThan(32)

    const left = await ask('Write something endless')
    await eventually('Some of it', () => typed().length > length + 200)
    const question = spawn('zenity', ['--title=Question', '--entry'], { env })
    const answer = textOf(question.stdout)
    await eventually('Another program in front', async () => {
      await norvanta.onScreen('wmctrl', '-a', 'Question').catch(() => undefined)
      const name = norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname')
      return (await name.catch(() => '')) === 'Question'
    })
    await eventually('The end of the typing', async () => {
      const before = typed().length
      await new Promise((resolve) => setTimeout(resolve, 300))
      return before === typed().length
    })
    await norvanta.onScreen('wmctrl', '-a', 'Question')
    await norvanta.onScreen('xdotool', 'key', 'Return')
    expect(await answer, 'Not one character').toBe('\n')
    await send('text-tasks-stop')
    await left()

    // The person keeps what was written before.
    const killed = await ask('killed')
    expect(await killed()).toMatchObject([
      'result',
      {
        text: expect.stringMatching(/^This is/),
        problem: expect.stringContaining('probably ran out of memory'),
      },
    ])
    await works()
    for (const content of ['crash', 'compute']) {
      const failed = await ask(content)
      expect(await failed()).toEqual(['failed', expect.stringContaining('stopped unexpectedly')])
      await works()
    }

    const silent = await ask('silence')
    await eventually('The start', async () => (await heard()).at(-1)?.[0] === 'started')
    await send('text-tasks-stop')
    expect((await silent())[0]).toBe('stopped')
    await works()

    const summary = await ask('A long report. '.repeat(4000), {
      taskType: 'summarize',
      messages: [
        { role: 'system', content: 'Summarize' },
        { role: 'user', content: 'A long report. '.repeat(4000) },
      ],
    })
    greetings++
    expect(await summary()).toMatchObject(['result', { text: greeting, taskType: 'summarize' }])

    const [, refusing] = models
    await send('models-download', refusing?.name)
    await eventually('The other model', async () => {
      const names = await page.evaluate(() => window.norvanta?.invoke('models-downloaded-names'))
      return (names as string[]).includes(refusing?.name ?? '')
    })
    await send('text-tasks-load', refusing?.name)
    expect(await (await ask('hello'))()).toMatchObject([
      'failed',
      expect.stringContaining('couldn’t be started'),
    ])
    await send('text-tasks-load', 'Practice')
    await works()

    // In a terminal its lines would run. In a chat each Enter would send what stands before it.
    const before = typed()
    expect(await (await ask('paragraphs'))()).toMatchObject(['result', { text: paragraphs }])
    expect(`${before}Dear Bob,`).toContain(typed())
    const chat = await openChat(norvanta)
    try {
      place = ['Chat', 'Chromium']
      await page.evaluate(() => window.norvanta?.invoke('computer-copy-text', 'mine'))
      expect(await (await ask('paragraphs'))()).toMatchObject(['result', { text: paragraphs }])
      expect([await chat.field.inputValue(), await chat.sent()]).toEqual([paragraphs, []])
      expect(await page.evaluate(() => window.norvanta?.invoke('computer-read-text'))).toBe('mine')
      await norvanta.onScreen('xdotool', 'key', 'Return')
      await eventually('The message', async () => (await chat.sent()).length > 0)
      expect(await chat.sent()).toEqual([paragraphs])
    } finally {
      await chat.close()
    }
  } finally {
    await norvanta.uninstall()
  }
})
