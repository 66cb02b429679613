import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { build } from 'vite'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { TestComputer } from './testing.ts'

const root = join(import.meta.dirname, '../..')
const folder = mkdtempSync(join(tmpdir(), 'norvanta-killed-schedule-'))
const program = join(folder, 'program.mjs')

/** Schedules one task after the other for now, and tells of each run that the panel gets. */
const scheduling = `
  import { TestComputer } from ${JSON.stringify(join(import.meta.dirname, 'testing.ts'))}
  const computer = new TestComputer(${JSON.stringify(join(folder, 'data'))})
  computer.delivered.push = ({ taskId }) => process.send(taskId)
  console.info = console.warn = () => {}
  await computer.start()
  for (;;) {
    computer.now = Date.now()
    await computer.schedule({ schedule: { kind: 'once', runAt: computer.now } })
    await computer.look()
    await computer.endRun()
  }`

beforeAll(async () => {
  writeFileSync(join(folder, 'scheduling.ts'), scheduling)
  await build({
    configFile: false,
    logLevel: 'error',
    resolve: { alias: { electron: join(root, 'main/shell/testing/electron.ts') } },
    ssr: { noExternal: true },
    build: {
      ssr: join(folder, 'scheduling.ts'),
      outDir: folder,
      emptyOutDir: false,
      rollupOptions: { output: { entryFileNames: 'program.mjs' } },
    },
  })
}, 60_000)
afterAll(() => removeFolder(folder))

it('killed at any moment, it runs each task once, and leaves none as running', async () => {
  const delivered: string[] = []
  for (let kill = 0; kill < 10; kill++) {
    const child = spawn(process.execPath, [program], { stdio: ['ignore', 'inherit', 'inherit', 'ipc'] })
    child.on('message', (taskId) => delivered.push(String(taskId)))
    await once(child, 'message')
    await delay(kill * 3)
    child.kill('SIGKILL')
    await once(child, 'close')
  }
  vi.spyOn(console, 'info').mockReturnValue()
  const computer = new TestComputer(join(folder, 'data'))
  computer.now = Date.now()
  await computer.start()
  // Several can still be due. Each waits for the one before it.
  for (let begun = -1; begun < computer.delivered.length; ) {
    begun = computer.delivered.length
    await computer.endRun()
    await computer.look()
  }
  const runs = [...delivered, ...computer.delivered.map(({ taskId }) => taskId)]
  expect(new Set(runs).size).toBe(runs.length)
  const tasks = await computer.tasks()
  computer.end()
  expect(tasks.length).toBeGreaterThanOrEqual(10)
  for (const { runs: log } of tasks) {
    expect(log).toHaveLength(1)
    expect(log[0]?.status).not.toBe('running')
  }
})
