interface Named {
  readonly name: string
  readonly displayName?: string | null
}

/** What people call a skill or a connector. Its name is written so that files and models can take it. */
export const extensionTitle = ({ displayName, name }: Named): string => displayName || name
