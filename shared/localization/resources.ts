import { type DisplayLocale, locales } from './locales/index.ts'
import { files } from './resource-files.ts'

export const defaultNS = 'common'
export const namespaces = ['common', 'error', 'tour', 'usecases'] as const

export type Namespace = (typeof namespaces)[number]
export interface Texts {
  [key: string]: string | string[] | Texts
}

const textsOf = (language: DisplayLocale): Record<Namespace, Texts> => {
  const texts: Record<Namespace, Texts> = { common: {}, error: {}, tour: {}, usecases: {} }
  for (const [path, content] of Object.entries(files)) {
    const [folder, namespace, file = ''] = path.split('/').slice(2)
    if (folder !== language) continue
    const section = file.slice(0, -'.json'.length)
    const read = JSON.parse(content)
    Object.assign(texts[namespace as Namespace], section === 'index' ? read : { [section]: read })
  }
  return texts
}

/** Every text in every language. A language is read when it is first shown: a window needs one or two. */
export const resources = {} as Record<DisplayLocale, Record<Namespace, Texts>>

for (const language of locales.display)
  Object.defineProperty(resources, language, {
    enumerable: true,
    configurable: true,
    get: () => {
      const value = textsOf(language)
      Object.defineProperty(resources, language, { enumerable: true, value })
      return value
    },
  })
