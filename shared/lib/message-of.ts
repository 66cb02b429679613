/** What somebody can read of a failure, whatever was thrown. Some say nothing of their own. */
export const messageOf = (error: unknown, otherwise = String(error)): string =>
  (error instanceof Error && error.message) || otherwise
