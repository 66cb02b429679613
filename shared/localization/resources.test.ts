import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { flattenObject, mapValues, pick } from 'es-toolkit'
import { describe, expect, it } from 'vitest'
import { toolFacts, WorkflowTools } from '#shared/workflow'
import { i18n, locales, namespaces, resources, type Texts } from './index.ts'

/** Placeholders and tags of a text: what every translation must carry too. */
const marksOf = (text: string) =>
  (text.match(/\{\{.*?\}\}|<\/?(?:strong|br|device|chat)>/g) ?? [])
    .map((mark) => mark.replaceAll(' ', ''))
    .sort()

/** Names have capitals, and may be the same in every language. */
const isSentence = (text: string) =>
  (text.replace(/\{\{.*?\}\}|<.*?>/g, '').match(/(?<![\w.])[a-z]{2,}(?!\w)/g) ?? []).length > 1

const leavesOf = (texts: Texts, path = ''): [key: string, marks: string[]][] =>
  Object.entries(texts).flatMap(([name, value]) => {
    const key = path ? `${path}.${name}` : name
    if (typeof value === 'string' || Array.isArray(value)) return [[key, marksOf([value].flat().join())]]
    return leavesOf(value, key)
  })

const sorted = (texts: Texts) => Object.fromEntries(leavesOf(texts).sort(([a], [b]) => (a < b ? -1 : 1)))

describe('texts', () => {
  it.each(locales.display.slice(1))('%s has the keys and placeholders of English', async (language) => {
    await i18n.loadLanguages(language)
    for (const namespace of namespaces)
      expect(sorted(resources[language]?.[namespace] ?? {})).toEqual(sorted(resources.en[namespace]))
  })

  it.each(locales.display.slice(1))('%s leaves no sentence in English', async (language) => {
    await i18n.loadLanguages(language)
    const english = flattenObject(resources.en)
    const same = Object.entries(flattenObject(resources[language] ?? {})).filter(
      ([key, text]) => text === english[key] && isSentence(text),
    )
    expect(same).toEqual([])
  })

  it.each(['common', 'tour'])('%s has no file that hides a text of the same name', (namespace) => {
    const root = join(import.meta.dirname, 'resources/en', namespace)
    const texts = JSON.parse(readFileSync(join(root, 'index.json'), 'utf8'))
    const sections = readdirSync(root).map((file) => file.replace('.json', ''))
    expect(sections.filter((section) => Object.hasOwn(texts, section))).toEqual([])
  })

  it('has the words for every tool of the assistant, and for no other', () => {
    const { arguments: _, ...texts } = resources.en.common.workflowTools as Texts
    const words = mapValues(WorkflowTools, (_title, name) => pick(toolFacts(name), ['title', 'progress']))
    expect(texts).toMatchObject(words)
    expect(Object.keys(texts).sort()).toEqual(Object.keys(words).sort())
  })

  it('has every text that the code names', () => {
    const root = join(import.meta.dirname, '../..')
    const missing = ['main', 'renderer', 'shared'].flatMap((top) =>
      readdirSync(join(root, top), { recursive: true, encoding: 'utf8' })
        .filter((file) => /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file))
        .flatMap((file) => {
          const source = readFileSync(join(root, top, file), 'utf8')
          const keys = source.matchAll(/['"`]((?:common|error|tour|usecases):[\w.-]*[\w-])['"`]/g)
          return [...keys].map(([, key = '']) => ({ file: join(top, file), key }))
        })
        .filter(({ key }) => !i18n.exists(key) && !i18n.exists(key, { count: 2 })),
    )
    expect(missing).toEqual([])
  })
})
