/** Ongoing work of people: what every chat about it shares. */
export * from './fields.ts'
export * from './records.ts'
