import { flushSync } from 'react-dom'

/** Marks the mistakes in a form, and leads the keyboard to the first: it may stand far above the button to save. */
export const showMistakes = (form: HTMLElement | null, mark: () => void): void => {
  flushSync(mark)
  form?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus()
}
