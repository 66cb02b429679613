import type { DisplayLocale } from './locales/index.ts'
import { files as english } from './texts/en.ts'

export const defaultNS = 'common'
export const namespaces = ['common', 'error', 'tour', 'usecases'] as const

export type Namespace = (typeof namespaces)[number]
export interface Texts {
  [key: string]: string | string[] | Texts
}
type Resource = Record<Namespace, Texts>

/** A process reads English, in which every text exists, and the language that it shows: each is a file of its own. */
const others: Record<Exclude<DisplayLocale, 'en'>, () => Promise<{ files: Record<string, string> }>> = {
  es: () => import('./texts/es.ts'),
  fr: () => import('./texts/fr.ts'),
  it: () => import('./texts/it.ts'),
  de: () => import('./texts/de.ts'),
  ja: () => import('./texts/ja.ts'),
  'zh-hans': () => import('./texts/zh-hans.ts'),
}

const textsOf = (files: Record<string, string>): Resource => {
  const texts: Resource = { common: {}, error: {}, tour: {}, usecases: {} }
  for (const [path, content] of Object.entries(files)) {
    const [namespace, file = ''] = path.split('/').slice(-2)
    const section = file.slice(0, -'.json'.length)
    const read = JSON.parse(content)
    Object.assign(texts[namespace as Namespace], section === 'index' ? read : { [section]: read })
  }
  return texts
}

/** The texts of each language that was read until now. */
export const resources: { en: Resource } & Partial<Record<DisplayLocale, Resource>> = {
  en: textsOf(english),
}

const isOther = (language: string): language is keyof typeof others => Object.hasOwn(others, language)

/** Reads a language; nothing for one that Norvanta doesn't speak, such as the German of one country. */
export const readTexts = async (language: string): Promise<Partial<Resource>> => {
  if (!isOther(language)) return {}
  resources[language] ??= textsOf((await others[language]()).files)
  return resources[language]
}
