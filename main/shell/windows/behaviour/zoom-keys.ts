import type { WebContents } from 'electron'

/** Ctrl with "-", "+" and "0" zooms the page, as people know it from browsers; "=" is on the key of the plus sign. */
export const addZoomKeys = (contents: WebContents): void => {
  contents.on('before-input-event', (event, { type, key, control, alt, meta }) => {
    // AltGr reports itself as Ctrl with Alt and types characters.
    if (type !== 'keyDown' || !control || alt || meta) return
    const level = contents.getZoomLevel()
    const next = { '-': level - 1, '=': level + 1, '+': level + 1, '0': 0 }[key]
    if (next === undefined) return
    event.preventDefault()
    contents.setZoomLevel(next)
  })
}
