import { type BackendModule, createInstance, type I18nFormatModule } from 'i18next'
import { DefaultDisplayLocale, fallbackLanguages, locales } from './locales/index.ts'
import { defaultNS, type Namespace, namespaces, readTexts, resources } from './resources.ts'

/**
 * Finds a text in the person's language, as `t` does. The arguments are two whole lists, since `t` accepts
 * no `undefined` as its values.
 */
export type Translate = (...args: [key: string] | [key: string, values: Record<string, unknown>]) => string

const pluralRules = new Map(
  locales.display.map((language) => [language as string, new Intl.PluralRules(language)]),
)

/**
 * Which forms of a key are tried for a count. Some texts keep their singular under the plain key, and
 * some their plural under "_plural", which the library no longer reads by itself.
 */
const countForms: I18nFormatModule & {
  handleAsObject: boolean
  addLookupKeys(
    keys: string[],
    key: string,
    language: string,
    namespace: string,
    options: { count?: unknown },
  ): void
} = {
  type: 'i18nFormat',
  handleAsObject: true,
  /** The last key added is looked up first. */
  addLookupKeys(keys, key, language, _namespace, { count }) {
    const rules = pluralRules.get(language)
    if (typeof count !== 'number' || !rules) return
    const category = rules.select(count)
    if (count !== 1) keys.push(`${key}_plural`)
    // French, Spanish and Italian have a form of their own for millions, which texts hardly ever need.
    if (category === 'many') keys.push(`${key}_other`)
    keys.push(`${key}_${category}`)
  },
}

/** Brings the texts of a language when it is first shown. */
const texts: BackendModule = {
  type: 'backend',
  init: () => undefined,
  read: (language, namespace, callback) =>
    void readTexts(language).then(
      (read) => callback(null, read[namespace as Namespace] ?? {}),
      (error) => callback(error, null),
    ),
}

/**
 * The translations of this process: English, and the languages that it was told to change to or to load
 * (`loadLanguage`). Until one has been read the former language stays.
 */
export const i18n = createInstance()

void i18n
  .use(countForms)
  .use(texts)
  .init({
    lng: DefaultDisplayLocale,
    fallbackLng: fallbackLanguages,
    lowerCaseLng: true,
    ns: namespaces,
    defaultNS,
    fallbackNS: defaultNS,
    resources,
    partialBundledLanguages: true,
    initAsync: false,
    returnNull: false,
    interpolation: { escapeValue: false },
  })

const loading = new Map<string, Promise<void>>()

/**
 * Settles when the texts of a language can be read. The library's own `loadLanguages` settles at once for whoever
 * asks second, while the texts are still on their way, and English ones would be taken in their place.
 */
export const loadLanguage = (language: string): Promise<void> => {
  const texts = loading.get(language) ?? i18n.loadLanguages(language)
  loading.set(language, texts)
  return texts
}
