/**
 * Words that mean the same to people who ask about Norvanta. Each language has a file, in which no meaning may be missing.
 * "*" stands there for any letters, "_" for a blank. "-" are words that say nothing of what is asked.
 */
import type { DisplayLocale } from '#shared/localization'
import { readTable } from '../read-table.ts'
import { de } from './de.ts'
import { en } from './en.ts'
import { es } from './es.ts'
import { fr } from './fr.ts'
import { it } from './it.ts'
import { ja } from './ja.ts'
import { zhHans } from './zh-hans.ts'

const tables: Readonly<Record<DisplayLocale, string>> = { en, es, fr, it, de, ja, 'zh-hans': zhHans }

export const meaningsIn = (language: DisplayLocale): [name: string, words: readonly string[]][] =>
  readTable(tables[language]).map(([name, words]) => [name, words.split(' ')])

const named = (names: string): ReadonlySet<string> => new Set(names.split(' '))

/** Meanings that people hardly ask about of anything but Norvanta. */
export const ownMeanings = named(
  'assistant dictate overhear expression hotkey connector automate first_ask byvoice owncommand',
)
/** Meanings that go with any subject. */
export const commonMeanings = named(
  'speak hear understand nothing move own create change delete others whole again stop another start itself where search weekday asked quit purpose theirs',
)
/** Meanings that tell what is the matter, rather than with what. */
export const tellingMeanings = named(
  'nothing hide somebody everyday slow crash bigger gone first_ask boot teach fast drift wrong consume',
)
