/** Nobody puts a text together from more. */
const MOST_KEPT = 20
/** Shorter parts may just as well be the person's own words. */
const SHORTEST_PART = 10

const normal = (text: string): string => text.replaceAll('\r\n', '\n').trim()
const sentencesOf = (text: string): readonly string[] =>
  text.split(/\n|(?<=[.!?]) |(?<=[。！？])/).map((sentence) => sentence.trim())

let pasted: readonly string[] = []

/** Notes a text that gets into a field without being written there. */
export const notePasted = (given: string): void => {
  const text = normal(given)
  if (text) pasted = [...pasted.filter((one) => one !== text), text].slice(-MOST_KEPT)
}

const note = (data: DataTransfer | null): void => notePasted(data?.getData('text/plain') ?? '')

/** Notes what people paste and drop in this window: it may be a stranger's text. Returns its own undoing. */
export const followPastes = (): (() => void) => {
  const notePaste = ({ clipboardData }: ClipboardEvent) => note(clipboardData)
  const noteDrop = ({ dataTransfer }: DragEvent) => note(dataTransfer)
  document.addEventListener('paste', notePaste, { capture: true })
  document.addEventListener('drop', noteDrop, { capture: true })
  return () => {
    document.removeEventListener('paste', notePaste, { capture: true })
    document.removeEventListener('drop', noteDrop, { capture: true })
  }
}

/** The parts of a text that weren't written for it. Of what was changed afterwards each sentence counts by itself. */
export const pastedIn = (text: string): readonly string[] => {
  const written = normal(text)
  const found = pasted.flatMap((one) =>
    written.includes(one)
      ? [one]
      : sentencesOf(one).filter((part) => part.length >= SHORTEST_PART && written.includes(part)),
  )
  return [...new Set(found)]
}

export const forgetPastes = (): void => {
  pasted = []
}
