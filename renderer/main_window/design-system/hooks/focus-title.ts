/** Has the keyboard go on from a title, which the Tab key itself never reaches. */
export const focusTitle = (title: HTMLElement): void => {
  title.tabIndex = -1
  title.style.outline = 'none'
  title.focus({ preventScroll: true })
}
