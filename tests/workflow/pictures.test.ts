import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { AI_INTRO_CHOICE } from '#shared/session'
import { playModel } from '../../platform/llama-server/testing/played-model.ts'
import { installSignedIn, serveModels } from '../harness/index.ts'

test('A model that can see looks at a large photo in a size that it can hold', async () => {
  const { norvanta } = await installSignedIn()
  const photo = join(norvanta.folder, 'photo.webp')
  const draw = sharp({ create: { width: 3000, height: 1500, channels: 3, background: 'orange' } })
  writeFileSync(photo, await draw.webp().toBuffer())
  let picture = ''
  const model = await playModel(({ last, messages }) => {
    if (last === 'ok') return {}
    const sent = /data:image\/png;base64,([^"]+)/.exec(JSON.stringify(messages.at(-1)?.content))?.[1]
    if (!sent) return { calls: [{ name: 'read_user_file', arguments: { filePath: photo } }] }
    picture = sent
    return { calls: [{ name: 'respond_to_user', arguments: { message: 'It is orange.' } }] }
  })
  try {
    const rules = [{ askPort: model.askPort }]
    serveModels(norvanta, [
      { name: 'gemma', rules, readsImages: true },
      { name: 'mmproj-gemma', rules: [] },
    ])
    await norvanta.start()
    const panel = await norvanta.window('/panel')
    await panel.evaluate(`localStorage.setItem("${AI_INTRO_CHOICE}", "accepted")`)
    await panel.getByRole('button', { name: 'Expand' }).click()
    const field = panel.locator('#panel-composer-input')
    await field.fill('Which colour has my photo?')
    await field.press('Enter')
    await panel.getByRole('tab', { name: 'Automate' }).click()
    await panel.getByText('It is orange.').waitFor()
    const { width, height } = await sharp(Buffer.from(picture, 'base64')).metadata()
    expect([width, height]).toEqual([1536, 768])
  } finally {
    await norvanta.uninstall()
    model.close()
  }
})
