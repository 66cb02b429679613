import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { respondToUser } from '../../../main/workflowWorker/content/index.ts'
import { textTools } from '../../../main/workflowWorker/texts/index.ts'
import { answer, call, playedAssistants } from '../testing/played-assistant.ts'

const assistant = playedAssistants()
const tools = [...textTools, respondToUser]
const notes = Array.from({ length: 2000 }, (_, line) => `Line ${line} of the notes.`).join('\n\n')
const contentItems = [{ id: 's1', kind: 'observed', label: 'Notes', text: notes, createdAt: 0 }] as const
const conversation = { conversationId: 'one', messages: [], contentItems }

test('the conversation isn’t read again because a text was written in between', async () => {
  const slotFolder = mkdtempSync(join(tmpdir(), 'norvanta-slots-'))
  const tokensRead = async (more: { slotFolder?: string }) => {
    const { run, events } = await assistant(
      ({ tools: given = [], last }) => {
        if (given.length === 0) return { says: 'Short notes' }
        return last === 'Summarize' ? call('summarize_text') : answer(last.slice(0, 30))
      },
      { tools, ...more },
    )
    expect(await run('Summarize', { conversation })).toMatchObject({
      message: expect.stringMatching(/^Summarized and saved as g1/),
    })
    return events('usage-metrics')[0]?.metrics.inputTokens ?? 0
  }
  const [kept, lost] = [await tokensRead({ slotFolder }), await tokensRead({})]
  removeFolder(slotFolder)
  expect(lost - kept).toBeGreaterThan(600)
})

test('a stop ends the writing at once', async () => {
  let asked = 0
  const { run, terminate, statuses } = await assistant(
    ({ tools: given = [] }) => {
      if (given.length > 0) return call('translate_text', { targetLanguage: 'French' })
      return ++asked > 1 ? { says: 'un deux trois '.repeat(1000), wordDelayMs: 60_000 } : { says: 'un' }
    },
    { tools },
  )
  const running = run('Translate', { conversation })
  await vi.waitUntil(() => asked === 2, { timeout: 20_000 })
  expect(statuses('run-1').at(-1)).toMatchObject({ status: 'executing-progress', currentChunk: 2 })
  await terminate()
  await running
  expect(asked).toBe(2)
})

test('a long text goes on with the server that has taken the place of the first one', async () => {
  const second = await assistant(() => ({ says: 'deux' }), { tools })
  const { settings } = second
  let asked = 0
  const { run, send } = await assistant(
    async ({ tools: given = [], last }) => {
      if (given.length === 0 && ++asked === 2) await send({ type: 'endpoint', endpoint: settings })
      if (given.length === 0) return { says: 'un' }
      return last === 'Translate' ? call('translate_text', { targetLanguage: 'French' }) : answer(last)
    },
    { tools },
  )
  // The conversation itself goes on there too.
  expect(await run('Translate', { conversation })).toMatchObject({ status: 'completed', message: 'deux' })
  expect(asked).toBe(2)
  expect(second.requests.filter(({ tools: given = [] }) => given.length === 0).length).toBeGreaterThan(2)
})
