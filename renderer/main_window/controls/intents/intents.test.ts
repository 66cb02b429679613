import { expect, test } from 'vitest'
import { sampleProfile } from '#renderer/testing'
import { convertProfileToCorpus, entitiesOf, validateEntityForIntent } from './corpus.ts'

test('a classifier learns what can be said, and what things are called', () => {
  const macro = (name: string, ...commands: string[]) => ({ name, commands, events: [] })
  const macros = [macro('Mail', 'open mail', 'hotkey_ctrl_m'), macro('Nothing'), macro('Next', 'next')]
  const profile = sampleProfile('Work', { defaultLocale: 'en-gb', configuration: { macros } })
  const controls = ['norvanta-open-app', 'norvanta-start-optimistic-mode'].map((id) => ({
    id,
    name: id,
    commands: ['open'],
  }))
  const entities = entitiesOf(['Text-Editor'], [sampleProfile('Work Setup - Windows')])
  expect(entities.profiles['Work Setup - Windows']).toContain('Work Setup')
  expect(entities.applications['Text-Editor']).toEqual(['Text-Editor', 'texteditor'])
  const { locale, data } = convertProfileToCorpus(profile, controls, entities)
  expect([locale, ...data.map(({ intent, utterances }) => [intent, ...utterances])]).toEqual([
    'en',
    ['macro.0.Mail', 'open mail'],
    ['macro.2.Next', 'next'],
    ['control.norvanta-open-app', 'open'],
    ['entity.applications', '@applications'],
    ['entity.profiles', '@profiles'],
  ])
})

test.each([
  ['control.norvanta-open-app', ['applications']],
  ['control.norvanta-change-profile', ['profiles']],
  ['control.norvanta-click-by-name', []],
  ['control.lights', ['applications', 'profiles']],
  ['macro.0.Mail', ['applications', 'profiles']],
])('with "%s" go the names of %j', (intent, expected) => {
  const entities = ['applications', 'profiles'].map((entity) => ({ entity }))
  const intents = validateEntityForIntent({ classifications: [{ intent, score: 1 }], entities })
  expect(intents.entities.map(({ entity }) => entity)).toEqual(expected)
})
