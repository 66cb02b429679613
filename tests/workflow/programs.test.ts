import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { eventually, installSignedIn, say, startAssistant, use } from '../harness/index.ts'

const type = (text: string) => use('type_text', { text })
const press = (shortcut: string) => use('keyboard_shortcut', { shortcut })

/** Far more than are written before the stop. */
const chapters = Array.from(
  { length: 200 },
  (_, index) => `Chapter ${index}. ${'So it went on. '.repeat(40)}`,
)

test('The assistant works in a program, and a stop lets no further key through', async () => {
  const { norvanta } = await installSignedIn({ env: { SHELL: '/bin/sh' } })
  const [letter, book] = [join(norvanta.folder, 'letter'), join(norvanta.folder, 'book')]
  const read = (file: string) => (existsSync(file) ? readFileSync(file, 'utf8') : '')
  let turns: ReturnType<typeof use>[] = []
  try {
    await startAssistant(norvanta, () => turns.shift() ?? say('Done.'))
    const page = await norvanta.window()
    await page.evaluate(`
      window.ended = 0
      window.approvals = []
      window.approve = ({ requestId }) =>
        norvanta.send('workflow-decide-tools', { requestId, decisions: [{ type: 'approve' }] })
      norvanta.on('workflow-tool-approval', (approval) => window.approvals.push(approval))
      norvanta.on('workflow-active-session', ({ isRunning }) => isRunning || window.ended++)
    `)
    let runs = 0
    const start = async (...steps: typeof turns) => {
      turns = steps
      await page.evaluate(`norvanta.send('workflow-start', { requestId: 'run${++runs}', goal: 'Write' })`)
    }
    const end = () => eventually(`The end of run ${runs}`, () => page.evaluate(`window.ended >= ${runs}`))

    const letterSteps = [type(`cat > ${letter}`), press('Enter'), type('Dear Ada, grün 😀'), press('Enter')]
    // What only stands in a terminal is typed at once, but the key that would run it waits for consent.
    await start(use('open_app', { appName: 'XTerm' }), ...letterSteps, press('Ctrl+D'))
    await eventually('The question', () => page.evaluate(`window.approvals.length > 0`))
    expect(await page.evaluate(`window.approvals[0].actionRequests[0].args.command`)).toBe(`cat > ${letter}`)
    expect(existsSync(letter)).toBe(false)
    await page.evaluate(
      `window.approvals.forEach(window.approve); window.approvals.push = window.approve; null`,
    )
    await end()
    await eventually('The letter', () => read(letter).endsWith('\n'))
    expect(read(letter)).toBe('Dear Ada, grün 😀\n')

    await start(type(`stty raw -echo; exec cat > ${book}`), press('Enter'))
    await end()
    // Until then the terminal keeps only the beginning of a long line.
    await eventually('An open book', () => existsSync(book))
    await start(...chapters.map(type))
    await eventually('The second chapter', () => read(book).includes('Chapter 1. So'))
    await page.evaluate(`norvanta.send('workflow-terminate', { stoppedByUser: true })`)
    await end()
    await start(type('The End'))
    await end()
    await eventually('The end of the book', () => read(book).endsWith('The End'))
    const written = read(book).slice(0, -'The End'.length)
    expect(chapters.join('').startsWith(written), 'Not one wrong key').toBe(true)
    expect(written.length).toBeLessThan(chapters.join('').length / 2)
  } finally {
    await norvanta.uninstall()
  }
})
