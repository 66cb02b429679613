import { expect, test } from 'vitest'
import { z } from 'zod'
import { AUTOMATE_BUILT_IN_TOOLS } from '#shared/automation'
import { i18n, locales } from '#shared/localization'
import { offeredTools } from './offered-tools.ts'

test('people read in their language what each tool is given', async () => {
  await i18n.loadLanguages([...locales.display])
  const names = offeredTools.flatMap(({ input, schema }) =>
    Object.keys((schema ?? z.toJSONSchema(input, { io: 'input', unrepresentable: 'any' })).properties ?? {}),
  )
  for (const language of locales.display)
    for (const name of names)
      expect(
        i18n.exists(`common:workflowTools.arguments.${name}`, { lng: language, fallbackLng: [] }),
        `${language}: ${name}`,
      ).toBe(true)
})

test('every tool that other programs can name is one of the assistant', () => {
  const own = new Set<string>(offeredTools.map(({ name }) => name))
  const missing = AUTOMATE_BUILT_IN_TOOLS.filter(({ name }) => !own.has(name)).map(({ name }) => name)
  // It comes with connectors that have more tools than fit.
  expect(missing).toEqual(['find_tools'])
})
