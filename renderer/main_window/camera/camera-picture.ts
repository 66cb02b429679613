import type { DetectedFace } from '#shared/face'

/** All of the picture, or the middle of it for a small round place. */
export type CanvasUse = 'full' | 'thumbnail'

const THUMBNAIL_SIZE = 128

/** It goes all around the face. */
const OUTLINE = 'silhouette'
/** The detector's groups of landmarks that are drawn, each as a line. */
const lines = [
  OUTLINE,
  ...['lipsUpperOuter', 'lipsLowerOuter', 'lipsUpperInner', 'lipsLowerInner'],
  ...['left', 'right'].flatMap((side) =>
    ['EyebrowUpper', 'EyebrowLower', 'EyeUpper0', 'EyeLower0'].map((part) => `${side}${part}`),
  ),
]

/** What is drawn over the picture. */
export interface FaceLines {
  readonly face: DetectedFace
  readonly stepsPerSecond: number
}

const drawLines = (pen: CanvasRenderingContext2D, { face, stepsPerSecond }: FaceLines) => {
  const { canvas } = pen
  pen.strokeStyle = getComputedStyle(canvas).color
  pen.fillStyle = pen.strokeStyle
  pen.lineWidth = 2
  pen.beginPath()
  for (const name of lines) {
    const [first, ...rest] = face.annotations[name] ?? []
    if (!first) continue
    pen.moveTo(first[0] ?? 0, first[1] ?? 0)
    for (const [x = 0, y = 0] of rest) pen.lineTo(x, y)
    if (name === OUTLINE) pen.closePath()
  }
  pen.stroke()
  // The canvas is shown as a mirror, and numbers have to be read.
  pen.save()
  pen.scale(-1, 1)
  pen.font = '16px sans-serif'
  pen.fillText(`${Math.round(stepsPerSecond)}/s`, 12 - canvas.width, canvas.height - 12)
  pen.restore()
}

/** Shows what the camera sees wherever the window wants it. */
export class CameraPicture {
  readonly #canvases = new Map<HTMLCanvasElement, CanvasUse>()

  add(canvas: HTMLCanvasElement, use: CanvasUse): void {
    this.#canvases.set(canvas, use)
  }

  remove(canvas: HTMLCanvasElement): void {
    this.#canvases.delete(canvas)
  }

  /** Follows the video, picture by picture, until the result is called. */
  follow(video: HTMLVideoElement, linesNow: () => FaceLines | null): () => void {
    const draw = () => {
      for (const [canvas, use] of this.#canvases) this.#draw(canvas, use, video, linesNow())
      request = video.requestVideoFrameCallback(draw)
    }
    let request = video.requestVideoFrameCallback(draw)
    return () => video.cancelVideoFrameCallback(request)
  }

  #draw(canvas: HTMLCanvasElement, use: CanvasUse, video: HTMLVideoElement, faceLines: FaceLines | null) {
    const pen = canvas.getContext('2d')
    const { videoWidth: width, videoHeight: height } = video
    if (!pen || width === 0) return
    const [shownWidth, shownHeight] = use === 'full' ? [width, height] : [THUMBNAIL_SIZE, THUMBNAIL_SIZE]
    // Setting a size empties the canvas, so it is only set when it changes.
    if (canvas.width !== shownWidth) canvas.width = shownWidth
    if (canvas.height !== shownHeight) canvas.height = shownHeight
    if (use === 'full') {
      pen.drawImage(video, 0, 0)
      if (faceLines) drawLines(pen, faceLines)
      return
    }
    const side = Math.min(width, height)
    pen.drawImage(
      video,
      (width - side) / 2,
      (height - side) / 2,
      side,
      side,
      0,
      0,
      THUMBNAIL_SIZE,
      THUMBNAIL_SIZE,
    )
  }
}
