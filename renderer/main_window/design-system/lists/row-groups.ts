const USUAL_SIZE = 10
/** So far a group may grow by rows that come between others. */
const LARGEST_SIZE = 30

export interface RowGroup<Row> {
  key: number
  rows: Row[]
}

/**
 * Sorts rows into groups that the browser leaves out as a whole while they are out of sight. A row stays in the
 * group that it came to, whatever comes and goes around it: moved to another one it would lose the focus.
 */
export class RowGroups {
  readonly #groupOf = new Map<string, number>()
  #nextKey = 0

  arrange<Row extends { id: string }>(rows: readonly Row[]): RowGroup<Row>[] {
    const groups: RowGroup<Row>[] = []
    const taken = new Set<number>()
    /** Where the rows of the last group were before, if they were. */
    let origin: number | undefined

    for (const row of rows) {
      const known = this.#groupOf.get(row.id)
      const room = origin === undefined ? USUAL_SIZE : LARGEST_SIZE
      let group = groups.at(-1)
      if (!group || (known === undefined ? group.rows.length >= room : known !== origin)) {
        // Rows in another order can tear a group apart: what is left of it gets a key of its own.
        group = { key: known === undefined || taken.has(known) ? this.#nextKey++ : known, rows: [] }
        taken.add(group.key)
        groups.push(group)
        origin = known
      }
      group.rows.push(row)
      this.#groupOf.set(row.id, group.key)
    }
    return groups
  }
}
