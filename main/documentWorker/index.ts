/** What the documents' process and those who have it work say to each other. */
export type * from './protocol.ts'
