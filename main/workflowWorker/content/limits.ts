/**
 * The longest answer that the model gets whole, in characters. What is longer stands under an id: in a short
 * conversation three such answers take a third of what the model can hold.
 */
export const TOOL_RESULT_CAP = 6000
/** As much of one text is kept, in characters. A file of more than five times as many bytes isn't read at all. */
export const MAX_FILE_READ_BYTES = 400_000
/** As much of a text stands beside its id. */
export const SAVED_PREVIEW_CHARS = 1200
