import type { DetectedFace } from '#shared/face'

/** To the program that finds faces, which answers one after another. */
export type DetectorRequest =
  | { readonly type: 'load'; readonly modelUrl: string }
  | { readonly type: 'detect'; readonly picture: ImageBitmap }

/** What it found in a picture. */
export interface Detection {
  readonly faces: readonly DetectedFace[]
  /** How much it holds in memory; a number that grows and grows tells of a fault. */
  readonly tensorCount: number
}

export type DetectorAnswer =
  | { readonly type: 'loaded' }
  | ({ readonly type: 'detected' } & Detection)
  | { readonly type: 'failed'; readonly reason: string }
