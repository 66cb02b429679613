import { z } from 'zod'

/** The argument of every tool that takes a saved text. */
export const contentRef = z.string().optional().describe('Id of saved content, such as s1')

export const unknownContent = (reference: string): string =>
  `Error: no saved content with id "${reference}". Use list_stored_content to see available ids.`
