import { z } from 'zod'
import { failed, type ToolFailure } from '../tools/index.ts'

/** The argument of every tool that takes a saved text. */
export const contentRef = z.string().optional().describe('Id of saved content, such as s1')

/** "g2", or "s1,s2". Models also write "none", or name the text in another argument. */
export const isContentRef = (text: string): boolean => /^\s*[sg]\d+(?:[\s,;]+[sg]\d+)*\s*$/i.test(text)

export const unknownContent = (reference: string): ToolFailure =>
  failed(`Error: no saved content with id "${reference}". Use list_stored_content to see available ids.`)
