// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest'
import { i18n } from '#shared/localization'
import { startTranslations } from './translations.ts'

afterEach(() => localStorage.clear())

test.each([
  ['fr', 'fr'],
  ['{', 'en-us'],
  ['', 'en-us'],
])('the stored language "%s" becomes %s', async (stored, expected) => {
  localStorage.setItem('displayLocale', stored)
  await startTranslations()
  expect(i18n.language).toBe(expected)
})
