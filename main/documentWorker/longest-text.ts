/** In characters. What is longer would hold up the processes that hand it on, and with them everything else. */
export const LONGEST_TEXT = 10_000_000
