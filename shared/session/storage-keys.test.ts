import { expect, test } from 'vitest'
import { APP_SETTINGS } from '#shared/settings'
import * as storageKeys from './storage-keys.ts'

test('no two things are kept under one key', () => {
  const keys = [...Object.values(storageKeys), APP_SETTINGS]
  expect(keys).toEqual([...new Set(keys)])
})
