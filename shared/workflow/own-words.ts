import { replaceEach } from '#shared/lib'

const normal = (text: string): string => text.replaceAll('\r\n', '\n')

/** Finds a person's own words in a text: it without pasted pieces, which may be a stranger's. */
export const ownWordsOf = (text: string, pastedTexts: readonly string[] = []): string =>
  replaceEach(normal(text), pastedTexts.map(normal), '\n')
