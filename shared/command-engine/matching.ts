interface Commanded {
  readonly commands?: readonly string[] | null
}

export interface Matches<Item> {
  readonly exact: readonly Item[]
  /** How many records have a command that begins with the text, those that are just it included. */
  readonly prefixCount: number
}

/**
 * Tells most commands apart by their first character, without writing each of them in lower case: speech
 * is matched while it is still going on. Blanks and characters beyond ASCII are left to the comparison.
 */
const beginsOtherwise = (command: string, text: string): boolean => {
  const first = command.charCodeAt(0)
  if (first <= 0x20 || first > 0x7f) return false
  const isCapital = first >= 0x41 && first <= 0x5a
  return (isCapital ? first + 0x20 : first) !== text.charCodeAt(0)
}

/** The records that a text means, or could come to mean when more is said. The text is in lower case. */
export const matchRecords = <Item extends Commanded>(
  text: string,
  records: readonly Item[] | null | undefined,
): Matches<Item> => {
  const exact: Item[] = []
  let prefixCount = 0
  for (const record of records ?? []) {
    let isExact = false
    let isBegun = false
    for (const command of record.commands ?? []) {
      if (beginsOtherwise(command, text)) continue
      const known = command.toLowerCase()
      isBegun ||= known.startsWith(text)
      isExact ||= known.trim() === text
    }
    if (isExact) exact.push(record)
    if (isBegun) prefixCount++
  }
  return { exact, prefixCount }
}
