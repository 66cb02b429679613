/** Nobody puts a goal together from more. */
const MOST_KEPT = 20

const normal = (text: string): string => text.replaceAll('\r\n', '\n').trim()

let pasted: readonly string[] = []

/** Notes what people paste in this window: it may be a stranger's text. Returns its own undoing. */
export const followPastes = (): (() => void) => {
  const note = ({ clipboardData }: ClipboardEvent) => {
    const text = normal(clipboardData?.getData('text/plain') ?? '')
    if (text) pasted = [...pasted, text].slice(-MOST_KEPT)
  }
  document.addEventListener('paste', note, { capture: true })
  return () => document.removeEventListener('paste', note, { capture: true })
}

/** The parts of a goal that weren't written for it. */
export const pastedIn = (goal: string): readonly string[] =>
  pasted.filter((text) => normal(goal).includes(text))

export const forgetPastes = (): void => {
  pasted = []
}
