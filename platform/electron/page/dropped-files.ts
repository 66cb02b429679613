/** The same file comes as another object into another world. */
const nameOf = ({ name, size, lastModified }: File): string => [name, size, lastModified].join('\n')

/** The drop again, now that something is known of its files. */
const repeat = (event: DragEvent, files: readonly File[]) => {
  const dataTransfer = new DataTransfer()
  for (const file of files) dataTransfer.items.add(file)
  const { bubbles, cancelable, composed, clientX, clientY, screenX, screenY } = event
  const place = { bubbles, cancelable, composed, clientX, clientY, screenX, screenY }
  return new DragEvent('drop', { ...place, dataTransfer })
}

/**
 * The browser tells only the main process where a dropped file lies, and not at once. Every drop waits for that,
 * so that the page can ask while it handles the drop. Returns what answers it.
 */
export const followDroppedFiles = (
  findPaths: (files: readonly File[]) => Promise<readonly string[]>,
): ((file: File) => string) => {
  const paths = new Map<string, string>()
  const hold = (event: DragEvent) => {
    const files = [...(event.dataTransfer?.files ?? [])]
    const { target } = event
    if (!event.isTrusted || files.length === 0 || !target) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const again = repeat(event, files)
    void findPaths(files).then((found) => {
      for (const [index, file] of files.entries()) paths.set(nameOf(file), found[index] ?? '')
      target.dispatchEvent(again)
    })
  }
  window.addEventListener('drop', hold, true)
  return (file) => paths.get(nameOf(file)) ?? ''
}
