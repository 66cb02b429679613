/** What people show the assistant: they do a task once, and it becomes steps. */
export * from './records.ts'
