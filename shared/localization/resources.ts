/// <reference types="vite/types/importMeta.d.ts" />
import { type DisplayLocale, locales } from './locales/index.ts'

export const defaultNS = 'common'
export const namespaces = ['common', 'error', 'tour', 'usecases'] as const

export type Namespace = (typeof namespaces)[number]
export interface Texts {
  [key: string]: string | string[] | Texts
}

/** The build puts every file in here, so that adding one is enough. */
const files = import.meta.glob<Texts>('./resources/*/*/*.json', { eager: true, import: 'default' })

const textsOf = (language: DisplayLocale, namespace: Namespace): Texts => {
  const folder = `./resources/${language}/${namespace}/`
  const texts: Texts = {}
  for (const [path, content] of Object.entries(files)) {
    if (!path.startsWith(folder)) continue
    const section = path.slice(folder.length, -'.json'.length)
    if (section === 'index') Object.assign(texts, content)
    else texts[section] = content
  }
  return texts
}

const namespacesOf = (language: DisplayLocale) =>
  Object.fromEntries(namespaces.map((namespace) => [namespace, textsOf(language, namespace)])) as Record<
    Namespace,
    Texts
  >

export const resources = Object.fromEntries(
  locales.display.map((language) => [language, namespacesOf(language)]),
) as Record<DisplayLocale, Record<Namespace, Texts>>
