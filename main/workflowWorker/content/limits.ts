/**
 * The longest answer that the model gets whole, in characters. What is longer stands under an id: in a short
 * conversation three such answers take a third of what the model can hold.
 */
export const TOOL_RESULT_CAP = 6000
/** As much of one text is kept, in characters. */
export const MAX_FILE_READ_BYTES = 400_000
/**
 * Files that hold more, in bytes, aren't read as texts. All others are kept whole: what is made of a part of one, such
 * as a document, would lack the rest, and nobody would know.
 */
export const LARGEST_TEXT_FILE = 5 * MAX_FILE_READ_BYTES
/** As much of a text stands beside its id. */
export const SAVED_PREVIEW_CHARS = 1200
