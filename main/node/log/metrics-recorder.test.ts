import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { MetricsRecorder } from './metrics-recorder.ts'

let folder: string
const perf = () => join(folder, 'perf')
const lines = () =>
  readFileSync(join(perf(), 'runs.jsonl'), 'utf8')
    .trim()
    .split(/\r?\n/)
    .map((line) => JSON.parse(line))

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-metrics-'))
})
afterEach(() => {
  vi.restoreAllMocks()
  removeFolder(folder)
})

const recorderAt = (times: readonly number[]) => {
  const now = vi.spyOn(performance, 'now')
  for (const time of times) now.mockReturnValueOnce(time)
  return new MetricsRecorder(true, folder, 'run')
}

test('a recorder that is off does nothing', async () => {
  const recorder = new MetricsRecorder(false, folder, 'run')
  recorder.mark('gen_start')
  recorder.set({ phase: 'x' })
  expect(recorder.since('gen_start')).toBeUndefined()
  expect(await recorder.finalize({ more: 1 })).toEqual({ filePath: '', metrics: {} })
  expect(readdirSync(folder)).toEqual([])
})

test('a line tells how fast the model wrote, and what the caller says counts more', async () => {
  const recorder = recorderAt([1000, 1200, 3000])
  recorder.mark('gen_start')
  recorder.noteFirstToken()
  recorder.noteFirstToken()
  recorder.incTokens(50)
  recorder.mark('gen_end')
  recorder.setNativeTotals(100, null, 0)
  await recorder.finalize()
  await recorder.finalize({ native_tokens: 10, native_total_ms: 2000, ttft_ms: 'late' }, { sync: true })
  const [first, second] = lines()
  expect(first).toMatchObject({ run_id: 'run', tokens_streamed: 50, tps: 25, ttft_ms: 200 })
  expect(first).toMatchObject({ model_tokens: 100, model_total_ms: 0 })
  expect(first).not.toHaveProperty('model_tps')
  expect(second).toMatchObject({ tokens_streamed: 10, tps: 5, ttft_ms: 'late' })
  expect(second).not.toHaveProperty('native_tokens')
})

test('a file is put aside once it is larger than its limit', async () => {
  const recorder = new MetricsRecorder(true, folder, 'run')
  writeFileSync(recorder.getFilePath(), 'x'.repeat(100))
  await recorder.finalize({}, { rotate_bytes: 100 })
  expect(readdirSync(perf())).toEqual(['runs.jsonl'])
  await recorder.finalize({}, { rotate_bytes: 100 })
  expect(readdirSync(perf())).toEqual([expect.stringMatching(/^runs\.\d+\.jsonl$/), 'runs.jsonl'])
  expect(lines()).toHaveLength(1)
})
