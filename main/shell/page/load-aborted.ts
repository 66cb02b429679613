/** The framework's code of a load that gave way to another one, or brought a file that no page can show. */
export const LOAD_ABORTED = -3
