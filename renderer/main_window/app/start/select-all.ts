const texts = 'input, textarea, [contenteditable]'

/** Keeps the keys that select everything for the fields that people write in: elsewhere they would mark the whole window. */
export const keepSelectAllToTexts = (): void =>
  window.addEventListener('keydown', (event) => {
    const isSelectAll = (event.ctrlKey || event.metaKey) && !event.altKey && event.key.toLowerCase() === 'a'
    if (isSelectAll && !(event.target as Element).closest?.(texts)) event.preventDefault()
  })
