import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type GenAIModelConfig, ModelClient, RestClient } from '#shared/cloud'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from '../index.ts'
import { type Person, signUp } from '../testing/index.ts'

let folder: string
let cloud: Cloud
let ada: Person

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'models-'))
  cloud = await startCloud({ port: 0, dataFolder: join(folder, 'cloud'), modelFolder: join(folder, 'own') })
  ada = await signUp(cloud)
})

afterEach(async () => {
  await cloud.close()
  removeFolder(folder)
})

const integer = (value: number, bytes: 4 | 8): Buffer => {
  const buffer = Buffer.alloc(bytes)
  buffer.writeUInt32LE(value)
  return buffer
}
const text = (value: string): Buffer =>
  Buffer.concat([integer(Buffer.byteLength(value), 8), Buffer.from(value)])
const bytesOf = (value: string | number | readonly string[]): Buffer => {
  if (typeof value === 'string') return Buffer.concat([integer(8, 4), text(value)])
  if (typeof value === 'number') return Buffer.concat([integer(4, 4), integer(value, 4)])
  return Buffer.concat([integer(9, 4), integer(8, 4), integer(value.length, 8), ...value.map(text)])
}

/** A model file that holds only facts about itself. */
const put = (path: string, facts: Readonly<Record<string, string | number | readonly string[]>>): void => {
  const entries = Object.entries(facts)
  const head = [Buffer.from('GGUF'), integer(3, 4), integer(0, 8), integer(entries.length, 8)]
  mkdirSync(join(folder, path, '..'), { recursive: true })
  writeFileSync(
    join(folder, path),
    Buffer.concat([...head, ...entries.flatMap(([name, value]) => [text(name), bytesOf(value)])]),
  )
}

const catalogue = async (ramMb = 16_384): Promise<GenAIModelConfig[]> => {
  const rest = new RestClient({
    baseUrl: cloud.url,
    isOnline: () => true,
    readAccessToken: () => ada.accessToken,
  })
  const { data } = await new ModelClient(rest).getAvailableGenAIModels({ ramMb, hasGpu: false, gpuType: '' })
  return data ?? []
}

test('models are offered with what their files tell, and come whole', async () => {
  put('own/publisher/owl-4B-Q4.gguf', {
    'general.architecture': 'owl',
    'general.basename': 'Owl',
    'tokenizer.tokens': ['a', 'bc', ''],
    'general.size_label': '4B',
    'owl.context_length': 40_960,
    'owl.block_count': 36,
    'owl.embedding_length': 2560,
    'owl.attention.head_count': 32,
    'owl.attention.head_count_kv': 8,
    'owl.attention.key_length': 128,
    'owl.attention.value_length': 128,
    'tokenizer.chat_template': '{% if tools %}',
  })
  put('own/publisher/mmproj-owl.gguf', {})
  put('cloud/models/small.gguf', { 'general.architecture': 'practice' })
  writeFileSync(join(folder, 'own/broken.gguf'), 'GGUF and nothing more')

  const [small, owl, ...others] = await catalogue()
  expect(others).toEqual([])
  expect(small).toMatchObject({ name: 'small', supportsTools: true, supportsVisionInput: false })
  expect(owl).toMatchObject({
    name: 'owl-4B-Q4',
    modelFamily: 'Owl',
    sizeCode: 'S',
    parameterCountBillions: 4,
    maxContextTokens: 40_960,
    estimatedKBContextCostPerToken: 144,
    supportsTools: true,
    supportsVisionInput: true,
    isAvailableForDevice: true,
  })
  for (const [address, name] of [
    [owl?.fileUrl, 'owl-4B-Q4.gguf'],
    [owl?.visionProjectorFileUrl, 'mmproj-owl.gguf'],
  ]) {
    expect(address).toMatch(new RegExp(`/${name}$`))
    const file = Buffer.from(await (await fetch(String(address))).arrayBuffer())
    expect(file.subarray(0, 4).toString()).toBe('GGUF')
  }
  expect((await catalogue(1000)).map(({ isAvailableForDevice }) => isAvailableForDevice)).toEqual([
    false,
    false,
  ])
})

test('builds of the model programs lie by their tags, and no name leads elsewhere', async () => {
  mkdirSync(join(folder, 'cloud/runtimes/b1'), { recursive: true })
  writeFileSync(join(folder, 'cloud/runtimes/b1/llama-b1.zip'), 'an archive')
  const get = (path: string) => fetch(`${cloud.url}/gen-ai/runtimes/${path}`)
  expect(await (await get('b1/llama-b1.zip')).text()).toBe('an archive')
  for (const path of [
    'b1/other.zip',
    '..%2F..%2Fcloud/keys.json',
    '%2E%2E/keys.json',
    'b1/..%2F..%2Fkeys.json',
  ])
    expect((await get(path)).status, path).toBe(404)
})
