import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { applied, ask, endApi, folder, prepareApi } from './testing.ts'

beforeEach(prepareApi)
afterEach(endApi)

const patch = async (body: object) => {
  const response = await ask('PATCH', '/v1/settings', body)
  return { status: response.status, body: await response.json() }
}

test('a program reads the settings, and changes some as the dialog does', async () => {
  expect(await (await ask('GET', '/v1/settings')).json()).toMatchObject({
    files: { workspaceFolder: null, effectiveNewFilesFolder: expect.stringMatching(/Norvanta-Work$/) },
    agent: { allowSkillScripts: true, historyRetentionLimit: 200, longTasks: 'auto' },
    appearance: { theme: 'system', launchAtStartup: true },
    automate: { defaultThinkingLevel: null, toolPolicy: null },
  })
  const template = join(folder, 'letter.DOCX')
  writeFileSync(template, '')
  const changed = await patch({
    files: {
      workspaceFolder: ` ${folder}/ `,
      restrictToWorkspaceFolder: true,
      documentTemplates: { docx: template },
    },
    agent: { allowSkillScripts: false },
    appearance: { theme: 'dark' },
    automate: { defaultThinkingLevel: 'high', toolPolicy: { deny: ['@destructive'] } },
  })
  expect(changed).toMatchObject({
    status: 200,
    body: { appearance: { theme: 'dark' }, automate: { toolPolicy: { deny: ['@destructive'] } } },
  })
  expect(applied).toMatchObject([
    {
      disableSkillScripts: true,
      restrictAiToFolder: true,
      uiThemeType: 'dark',
      documentTemplates: { docx: template, pptx: null, xlsx: null },
    },
  ])
  // What is so already is told to nobody.
  await patch({ appearance: { theme: 'dark' }, automate: { toolPolicy: {} } })
  expect(applied).toHaveLength(1)
  expect((await patch({})).body.automate).toEqual({ defaultThinkingLevel: 'high', toolPolicy: null })
  expect((await ask('POST', '/v1/settings', {})).status).toBe(405)
  expect((await ask('GET', '/v1/settings/')).status).toBe(404)
})

test.each<[object, string]>([
  [[], 'The request body must be an object'],
  [{ audio: {} }, 'audio is read-only here'],
  [{ files: { effectiveNewFilesFolder: null } }, 'files.effectiveNewFilesFolder is read-only'],
  [{ appearance: { theme: 'dark' }, constructor: {} }, 'Unknown settings section: constructor'],
  [{ agent: { speed: 1 } }, 'Unknown setting: agent.speed'],
  [{ files: { workspaceFolder: 'work' } }, 'files.workspaceFolder must be an absolute path'],
  [{ files: { workspaceFolder: '/nowhere/at/all' } }, 'Create the folder first.'],
  [{ files: { restrictToWorkspaceFolder: true } }, 'needs files.workspaceFolder to be set'],
  [{ files: { documentTemplates: { pdf: null } } }, 'is not a template kind'],
  [{ agent: { historyRetentionLimit: 2.5 } }, 'must be an integer from 1 to 100000'],
  [{ appearance: { theme: 'dark' }, automate: { defaultThinkingLevel: 'deep' } }, 'or null'],
])('%j changes nothing', async (body, message) => {
  expect(await patch(body)).toMatchObject({
    status: 400,
    body: { error: { message: expect.stringContaining(message) } },
  })
  expect(applied).toEqual([])
})
