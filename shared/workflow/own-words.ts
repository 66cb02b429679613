/** Finds a person's own words in a text: it without pasted pieces, which may be a stranger's. */
export const ownWordsOf = (text: string, pastedTexts: readonly string[] = []): string =>
  pastedTexts.reduce((words, pasted) => words.replaceAll(pasted, '\n'), text.replaceAll('\r\n', '\n'))
