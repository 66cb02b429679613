import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { PlayedRequest } from '../../platform/llama-server/testing/played-model.ts'
import { installSignedIn, say, startAssistant, use } from '../harness/index.ts'

test('A model that can see looks at a large photo in a size that it can hold', async () => {
  const { norvanta } = await installSignedIn()
  const photo = join(norvanta.folder, 'photo.webp')
  const draw = sharp({ create: { width: 3000, height: 1500, channels: 3, background: 'orange' } })
  writeFileSync(photo, await draw.webp().toBuffer())
  let picture = ''
  const think = ({ messages }: PlayedRequest) => {
    const sent = /data:image\/png;base64,([^"]+)/.exec(JSON.stringify(messages.at(-1)?.content))?.[1]
    if (!sent) return use('read_user_file', { filePath: photo })
    picture = sent
    return say('It is orange.')
  }
  try {
    const { panel, ask } = await startAssistant(norvanta, think, { readsImages: true })
    await ask('Which colour has my photo?')
    await panel.getByText('It is orange.').waitFor()
    const { width, height } = await sharp(Buffer.from(picture, 'base64')).metadata()
    expect([width, height]).toEqual([1536, 768])
  } finally {
    await norvanta.uninstall()
  }
})
