/**
 * The long texts of a conversation, which the model names by their ids.
 *
 * For others:
 * - `savedContentOf`: long texts that stay with the conversation
 * - `quoted`: a text between marks, which the model can't take for somebody's words
 */

export { combineContentItems } from './combine.ts'
export { fileReadView, registerFileRead, showContent } from './file-reads.ts'
export {
  contentPreview,
  describeTransformResult,
  referenceLossNote,
  savedContentHint,
  truncateToolResultText,
} from './hints.ts'
export { LARGEST_TEXT_FILE, MAX_FILE_READ_BYTES, SAVED_PREVIEW_CHARS, TOOL_RESULT_CAP } from './limits.ts'
export { pendingTableOf } from './pending-table.ts'
export { quoted } from './quoted.ts'
export { contentRef, isContentRef, unknownContent } from './reference.ts'
export { respondToUser } from './respond-to-user.ts'
export { labelOfRows, rowsBehind, wholeListingsOf } from './rows-of-table.ts'
export { type ContentCall, SavedContent, savedContentOf } from './saved-content.ts'
export { contentTools } from './tools.ts'
