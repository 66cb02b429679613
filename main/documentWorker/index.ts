/**
 * What the documents' process and those who have it work say to each other.
 *
 * For others:
 * - `DocumentJobs`: documents, tables and pictures of people, handled in a process of their own that a bad
 *   file ends alone
 */

export type * from './protocol.ts'
