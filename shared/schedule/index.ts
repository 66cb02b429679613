/** Tasks that the assistant does at set times: their records, and when they run. */
export * from './overlap.ts'
export * from './records.ts'
export * from './times.ts'
