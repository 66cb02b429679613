/** The words in which every process speaks of the runs of AI workflows. */
export * from './content-ledger.ts'
export * from './failures.ts'
export * from './own-words.ts'
export * from './records.ts'
export * from './statuses.ts'
export * from './stored-messages.ts'
export * from './tools.ts'
