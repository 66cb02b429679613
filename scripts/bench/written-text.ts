import { spawn } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type PracticeModel, practiceModel } from '../../platform/llama-server/practice-model.ts'
import { eventually, installSignedIn, type Norvanta, serveModels } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'

const PIECES = 2000
const PER_SECOND = 200
const PORT = 18_437

const model: PracticeModel = {
  name: 'Practice',
  rules: [
    { when: 'everything', says: 'on '.repeat(PIECES), wordDelayMs: 1000 / PER_SECOND },
    { says: 'Ready' },
  ],
}

type Write = () => Promise<number>

/** Until the main window hears that the text is complete, while it is typed into another program. */
const prepareNorvanta = async (norvanta: Norvanta): Promise<Write> => {
  serveModels(norvanta, [model])
  await norvanta.start()
  const page = await norvanta.window()
  await page.getByRole('heading', { name: 'Workspace' }).first().waitFor()
  await page.evaluate("norvanta.send('accessibility-initialize')")
  const env = { ...process.env, ...norvanta.screen }
  const letter = spawn('xterm', ['-T', 'Letter', '-e', 'cat'], { env })
  await eventually('A program to write into', async () => {
    await norvanta.onScreen('wmctrl', '-a', 'Letter').catch(() => undefined)
    const app = await page.evaluate<{ appName: string } | null>(
      "norvanta.invoke('accessibility-current-app')",
    )
    return app?.appName === 'XTerm'
  })
  const write = (content: string) =>
    page.evaluate<number>(`new Promise((resolve, reject) => {
      const began = performance.now()
      const stop = norvanta.on('text-tasks-result', () => {
        stop()
        resolve(performance.now() - began)
      })
      norvanta.on('text-tasks-failed', reject)
      norvanta.send('text-tasks-generate', { messages: [{ role: 'user', content: '${content}' }] })
    })`)
  // The window hears of the model a moment after its start. Then that is downloaded and loaded.
  await eventually('A model', () => write('Get ready').catch(() => undefined))
  return () => write('everything').finally(() => letter.kill())
}

/** The same program and model, and the least that it takes to hear them. */
const prepareBareClient = async (folder: string): Promise<Write> => {
  const path = join(folder, 'bare.gguf')
  writeFileSync(path, practiceModel(model))
  const program = join(process.cwd(), 'platform/resources/llama/win-cpu-x64/llama-server.exe')
  const server = spawn(program, ['-m', path, '--port', String(PORT), '--jinja'], { stdio: 'ignore' })
  const url = `http://127.0.0.1:${PORT}`
  await eventually('The bare server', () =>
    fetch(`${url}/health`).then(
      ({ ok }) => ok,
      () => false,
    ),
  )
  return async () => {
    const began = performance.now()
    const { body } = await fetch(`${url}/v1/chat/completions`, {
      method: 'POST',
      body: JSON.stringify({ messages: [{ role: 'user', content: 'everything' }], stream: true }),
    })
    const decoder = new TextDecoder()
    let heard = 0
    for await (const bytes of body ?? []) {
      heard += decoder.decode(bytes, { stream: true }).split('"content":"').length - 1
      if (heard >= PIECES) break
    }
    server.kill()
    return performance.now() - began
  }
}

export const writtenText: Measurement = {
  name: 'written-text',
  about: `A text of ${PIECES} pieces, ${PER_SECOND} a second, is typed and told of`,
  unit: 'times a bare client',
  goal: 1.05,
  run: async () => {
    const { norvanta } = await installSignedIn()
    try {
      const writers = [await prepareNorvanta(norvanta), await prepareBareClient(norvanta.folder)]
      // Side by side, as whatever else this machine does slows down both.
      const [time = 0, bare = 0] = await Promise.all(writers.map((write) => write()))
      return { value: time / bare, baseline: `${Math.round(time)} ms; a bare client: ${Math.round(bare)} ms` }
    } finally {
      await norvanta.uninstall()
    }
  },
}
