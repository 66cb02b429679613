/** Where the panel shows how voice and the camera work, and what is wrong with them. */
const STATES = '#camera-view, #voice-status'
const GAP_PX = 12

interface Placed {
  readonly x: number
  readonly y: number
  readonly rects: { readonly floating: { readonly width: number; readonly height: number } }
}

/** Moves a tip below what people have to see while they do what it says. */
export const keepFree = {
  name: 'keepFree',
  fn({ y, rects }: Placed) {
    let free = y
    for (const state of document.querySelectorAll(STATES)) {
      const { top, bottom } = state.getBoundingClientRect()
      if (free < bottom && free + rects.floating.height > top) free = bottom + GAP_PX
    }
    return { y: free }
  },
}
