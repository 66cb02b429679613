import { createCipheriv, randomBytes } from 'node:crypto'
import { mkdtempSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { EncryptedUserRecords } from '#main/shell/encrypted-file'
import { FakeEncryption } from '#main/shell/testing'
import type { AiHistorySession } from '#shared/ai-history'
import { removeFolder } from '#shared/lib/testing'
import { type Measurement, medianOf } from './measurement.ts'
import { longestStandstill } from './standstill.ts'

const RUNS = 5
const words = 'Zwölf Boxkämpfer jagen Viktor\n"quer" über den Sylter Deich. '

/** Text tasks of 100 KB each, as many as are kept unless the person chose another number. */
const sessions = Array.from({ length: 200 }, (_, index): AiHistorySession => {
  const id = String(index)
  const timestamp = new Date(0).toISOString()
  const content = words.repeat(100_000 / Buffer.byteLength(words)) + id
  return {
    id,
    title: words,
    messages: [
      { id, role: 'user', content: words, timestamp },
      { id, role: 'assistant', content, timestamp },
    ],
    createdAt: timestamp,
    updatedAt: timestamp,
    source: 'inference',
    isComplete: true,
    metadata: { schemaVersion: 1 },
  }
})

const median = async (work: () => Promise<unknown>): Promise<number> => {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) times.push(await longestStandstill(work))
  return medianOf(times)
}

const saveInOneGo = async (path: string): Promise<void> => {
  const cipher = createCipheriv('aes-256-gcm', randomBytes(32), randomBytes(12))
  const encrypted = Buffer.concat([cipher.update(JSON.stringify(sessions), 'utf8'), cipher.final()])
  await writeFile(path, JSON.stringify({ ct: encrypted.toString('base64') }), { flush: true })
}

export const historySave: Measurement = {
  name: 'history-save',
  about: 'Save 200 sessions of 100 KB: the longest standstill, beside the same save in one go',
  unit: 'times',
  goal: 0.1,
  async run() {
    const folder = mkdtempSync(join(tmpdir(), 'norvanta-history-'))
    try {
      const records = new EncryptedUserRecords({
        baseDir: folder,
        namespace: 'ai-history',
        encryption: new FakeEncryption(),
      })
      const inOneGo = await median(() => saveInOneGo(join(folder, 'in-one-go')))
      const inPieces = await median(async () => {
        for (const session of sessions) await records.write(null, session)
      })
      return {
        value: inPieces / inOneGo,
        baseline: `${inPieces.toFixed(1)} ms, in one go: ${inOneGo.toFixed(1)} ms`,
      }
    } finally {
      removeFolder(folder)
    }
  },
}
