import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { MAX_IMAGE_INPUT_BYTES } from '#shared/files'
import { removeFolder } from '#shared/lib/testing'
import { loadPicture } from './index.ts'

let folder = ''
beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-pictures-'))
})
afterAll(() => removeFolder(folder))

const load = (name: string, content: string | Uint8Array) => {
  writeFileSync(join(folder, name), content)
  return loadPicture(join(folder, name))
}
const draw = (width: number, height: number) =>
  sharp({ create: { width, height, channels: 3, background: 'red' } })

test('a picture that fits is sent as it is, others smaller or made anew', async () => {
  const small = await draw(1000, 800).jpeg().toBuffer()
  expect(await load('small.JPG', small)).toEqual({
    url: `data:image/jpeg;base64,${small.toString('base64')}`,
    width: 1000,
    height: 800,
  })
  const png = { url: expect.stringMatching(/^data:image\/png;base64,/) }
  expect(await load('large.png', await draw(2000, 1000).png().toBuffer())).toEqual({
    ...png,
    width: 1536,
    height: 768,
  })
  const turned = draw(2000, 1000).jpeg().withMetadata({ orientation: 6 })
  expect(await load('photo.jpeg', await turned.toBuffer())).toEqual({ ...png, width: 768, height: 1536 })
  const upright = draw(200, 100).jpeg().withMetadata({ orientation: 6 })
  expect(await load('upright.jpg', await upright.toBuffer())).toEqual({ ...png, width: 100, height: 200 })
  expect(await load('new.webp', await draw(10, 20).webp().toBuffer())).toEqual({
    ...png,
    width: 10,
    height: 20,
  })
  expect(await load('old.bmp', 'any')).toEqual({ url: 'data:image/bmp;base64,YW55' })
})

test.each<[name: string, content: string | Uint8Array, message: string]>([
  ['broken.tiff', 'no picture', '"broken.tiff" could not be decoded as a TIFF image ('],
  [
    'notes',
    'text',
    '"notes" is not an image format that can be read on-device. Supported image formats are: PNG,',
  ],
  ['notes.txt', 'text', '"notes.txt" is a .txt file, which is not an image format'],
  [
    'huge.png',
    new Uint8Array(MAX_IMAGE_INPUT_BYTES + 1),
    '"huge.png" is 25.0 MB, which is larger than the 25 MB limit',
  ],
])('%s is refused', async (name, content, message) => {
  await expect(load(name, content)).rejects.toThrow(message)
})
