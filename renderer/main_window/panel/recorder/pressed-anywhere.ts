/**
 * Marks a button that people press by its name while they work in another program. Only names that no program has:
 * "Cancel" would end the recording in the place of a dialog there.
 */
export const PRESSED_ANYWHERE = { 'data-pressed-anywhere': '' }

/** The buttons that are there now. */
export const findRecorderControls = (): readonly HTMLButtonElement[] => [
  ...document.querySelectorAll<HTMLButtonElement>('button[data-pressed-anywhere]'),
]
