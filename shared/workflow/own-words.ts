/** What a person has written themselves: their text without what they pasted, which may be a stranger's. */
export const ownWordsOf = (text: string, pastedTexts: readonly string[] = []): string =>
  pastedTexts.reduce((words, pasted) => words.replaceAll(pasted, '\n'), text.replaceAll('\r\n', '\n'))
