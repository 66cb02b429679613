import { expect, test } from 'vitest'
import type { PlayedRequest } from '../../platform/llama-server/testing/played-model.ts'
import { eventually, installSignedIn, say, sendFromPanel, startAssistant } from '../harness/index.ts'

const question = 'How do I turn on dictation?'

test('The assistant answers from the help center, and its button turns dictation on', async () => {
  const { norvanta } = await installSignedIn()
  const asked: string[] = []
  const { panel, ask } = await startAssistant(norvanta, ({ last }: PlayedRequest) => {
    asked.push(last)
    return say('Say “start dictation”.')
  })
  await ask(question)
  const dictation = panel.getByRole('button', { name: 'Dictation', exact: true })
  await panel.getByRole('button', { name: 'Start dictation' }).click()
  await dictation.and(panel.locator('[aria-pressed=true]')).waitFor()
  expect(asked).toEqual([expect.stringMatching(/^How do I turn on dictation\?\n.*### Dictate texts/s)])
  await norvanta.uninstall()
})

test('With too little memory for the assistant the help center answers by itself', async () => {
  const small = `import os from 'node:os'; import { syncBuiltinESMExports } from 'node:module'; os.totalmem = () => 4e9; syncBuiltinESMExports()`
  const env = { NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(small)}` }
  const { norvanta } = await installSignedIn({ env })
  await norvanta.start()
  const panel = await norvanta.window('/panel')
  await panel.getByRole('button', { name: 'Expand' }).click()
  await sendFromPanel(panel, 'automate my invoices')
  await panel.getByText('Automations are coming soon').first().waitFor()
  await sendFromPanel(panel, question)
  await panel.getByRole('heading', { name: 'Dictate texts' }).waitFor()
  await panel.getByRole('button', { name: 'Read the full article' }).click()
  const page = await norvanta.window()
  await page.getByRole('heading', { name: 'Dictate texts', level: 1 }).waitFor()
  await page.getByRole('heading', { name: 'If words come out wrong' }).waitFor()
  await norvanta.uninstall()
})

test('The support page finds articles, frees what a run holds, and fetches the models anew', async () => {
  const { norvanta } = await installSignedIn()
  let isStuck = true
  const { panel, ask } = await startAssistant(norvanta, async ({ last }) => {
    if (isStuck) await new Promise(() => undefined)
    return say(`You asked: ${last}`)
  })
  const page = await norvanta.window()
  await page.getByRole('menuitem', { name: 'Support' }).click()
  const search = page.getByRole('searchbox', { name: 'Search help' })
  const article = page.getByRole('link', { name: 'When the microphone doesn’t hear or understand you' })
  const main = page.getByRole('main').first()
  const standing = () => main.evaluate((element) => [element.scrollTop, element.scrollHeight])
  await page.getByText('Browse all help topics').waitFor()
  await page.getByRole('button', { name: /See all tours/ }).click()
  await main.evaluate((element) => element.scrollTo(0, 700))
  const before = await standing()
  await page.getByRole('menuitem', { name: 'App Controls' }).click()
  await page.getByRole('heading', { name: 'App Controls' }).waitFor()
  await page.goBack()
  await expect.poll(standing, { message: 'also when the topics come in above' }).toEqual(before)

  await search.fill('my microphone is not working')
  await article.waitFor()
  // Whoever comes back from an article goes on where they were.
  for (const goBack of [() => page.getByRole('link', { name: 'Support' }).click(), () => page.goBack()]) {
    await main.evaluate((element) => element.scrollTo(0, 60))
    await article.click()
    await page.getByRole('heading', { name: 'Norvanta hears nothing' }).waitFor()
    await goBack()
    await article.waitFor()
    expect(await search.inputValue()).toBe('my microphone is not working')
    await expect.poll(() => main.evaluate((element) => element.scrollTop)).toBe(60)
  }

  await ask('Say something')
  await panel.getByRole('button', { name: 'Stop', exact: true }).first().waitFor()
  const clear = async (name: string, confirm: string) => {
    await page.getByRole('button', { name, exact: true }).click()
    await page.getByRole('dialog').getByRole('button', { name: confirm }).click()
    await page.getByRole('dialog').waitFor({ state: 'hidden' })
  }
  await clear('Clear Resources', 'Yes, clear resources')
  await panel.getByRole('button', { name: 'Stop', exact: true }).first().waitFor({ state: 'hidden' })
  isStuck = false
  await ask('Are you there?')
  await panel.getByText('You asked: Are you there?').waitFor()

  await clear('Clear and Re-download', 'Yes, clear and re-download')
  await page.getByText('Deleted local model files.').waitFor()
  await eventually('The model is here again', () => page.evaluate(`norvanta.invoke('models-is-downloaded')`))
  await ask('And now?')
  await panel.getByText('You asked: And now?').waitFor()
  await norvanta.uninstall()
})
