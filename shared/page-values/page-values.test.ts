import { expect, test } from 'vitest'
import type { PageValues } from '#shared/ipc'
import { readPageArguments, toPageArguments } from './index.ts'

const values = { IsPackaged: false, config: { apiUrl: 'http://127.0.0.1:1/ü "x"' } } as PageValues
const args = ['--type=renderer', ...toPageArguments('norvanta-app://app/', values)]

test.each([
  ['norvanta-app://app/', true],
  ['norvanta-app://app/#/login', true],
  ['norvanta-app://app.example/', false],
  ['https://cloud.example/norvanta-app://app/', false],
  ['about:blank', false],
])('the page %s is ours: %s', (address, own) => {
  expect(readPageArguments(args, address)).toEqual(own ? values : null)
  expect(readPageArguments([], address)).toBeNull()
})
