/**
 * A list that windows ask for again and again, and that may hold thousands of entries. Its number is another one
 * whenever it has changed. Who names the number of the list that they have gets null as long as that is the latest.
 */
export interface ToldList<Entry> {
  readonly number: number
  readonly entries: readonly Entry[]
}
