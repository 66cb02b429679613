/** How somebody looks into the camera. Angles are in degrees. */
export interface Look {
  readonly smiles?: boolean
  /** Towards their own left shoulder. */
  readonly tilt?: number
  /** To their own left. */
  readonly turn?: number
  /** Up, to the ceiling. */
  readonly nod?: number
}

type Place = readonly [x: number, y: number]

const radians = (degrees: number): number => (degrees * Math.PI) / 180

/** Moves what is drawn on the front of a head as if the head were a ball that turns. */
const onHead =
  ({ turn = 0, nod = 0 }: Look) =>
  ([x, y]: Place, isNose: boolean): Place => {
    const [across, down] = [x - 320, y - 225]
    const bulge = 1 - (across / 92) ** 2 - (down / 142) ** 2
    const depth = 95 * Math.sqrt(Math.max(0, bulge)) + (isNose ? 30 : 0)
    const turned = across * Math.cos(radians(turn)) + depth * Math.sin(radians(turn))
    const depthThen = depth * Math.cos(radians(turn)) - across * Math.sin(radians(turn))
    return [320 + turned, 225 + down * Math.cos(radians(nod)) - depthThen * Math.sin(radians(nod))]
  }

const mouths = {
  rests: [
    '<path d="M284 304 Q305 292 320 298 Q335 292 356 304 Q338 306 320 306 Q302 306 284 304Z" fill="#a8504a"/>',
    '<path d="M284 304 Q302 308 320 308 Q338 308 356 304 Q340 326 320 326 Q300 326 284 304Z" fill="#bf655c"/>',
    '<path d="M284 304 Q320 310 356 304" stroke="#6b2c28" stroke-width="2" fill="none"/>',
  ],
  smiles: [
    '<path d="M268 296 Q300 300 320 302 Q340 300 372 296 Q345 312 320 312 Q295 312 268 296Z" fill="#a8504a"/>',
    '<path d="M268 296 Q295 314 320 314 Q345 314 372 296 Q350 332 320 333 Q290 332 268 296Z" fill="#bf655c"/>',
    '<path d="M268 296 Q320 322 372 296" stroke="#6b2c28" stroke-width="2" fill="none"/>',
  ],
}

const skin = `<defs>
<radialGradient id="skin" cx="45%" cy="40%" r="70%"><stop offset="0" stop-color="#f3cfb3"/><stop offset="0.6" stop-color="#dfae8c"/><stop offset="1" stop-color="#a9744f"/></radialGradient>
<linearGradient id="nose" x1="0" x2="1"><stop offset="0" stop-color="#c08b66" stop-opacity="0"/><stop offset="1" stop-color="#9c6a48" stop-opacity="0.7"/></linearGradient>
<filter id="soft"><feGaussianBlur stdDeviation="2"/></filter><filter id="softer"><feGaussianBlur stdDeviation="6"/></filter>
</defs>`

const body = `<path d="M180 480 Q200 400 280 385 L360 385 Q440 400 460 480Z" fill="#35506b"/>
<path d="M285 330 L355 330 L355 390 Q320 420 285 390Z" fill="#b98562"/>`

/** From back to front. */
const head = (mouth: readonly string[]): readonly string[] => [
  '<path d="M215 200 Q210 90 320 85 Q430 90 425 200 L420 240 L220 240Z" fill="#3a2a20"/>',
  '<path d="M232 190 Q230 110 320 108 Q410 110 408 190 Q412 270 375 325 Q345 362 320 362 Q295 362 265 325 Q228 270 232 190Z" fill="url(#skin)"/>',
  '<path d="M232 190 Q235 130 290 120 Q360 112 408 185 Q405 100 320 98 Q235 100 232 190Z" fill="#3a2a20"/>',
  '<path d="M255 186 Q278 172 302 184" stroke="#3b2a1f" stroke-width="7" fill="none" filter="url(#soft)"/>',
  '<path d="M338 184 Q362 172 385 186" stroke="#3b2a1f" stroke-width="7" fill="none" filter="url(#soft)"/>',
  '<ellipse cx="280" cy="208" rx="26" ry="14" fill="#b07f5f" opacity="0.6" filter="url(#softer)"/>',
  '<ellipse cx="360" cy="208" rx="26" ry="14" fill="#b07f5f" opacity="0.6" filter="url(#softer)"/>',
  '<path d="M260 210 Q280 196 301 211 Q281 221 260 210Z" fill="#fff"/>',
  '<path d="M339 211 Q360 196 380 210 Q359 221 339 211Z" fill="#fff"/>',
  '<circle cx="281" cy="208" r="8" fill="#4b3526"/><circle cx="281" cy="208" r="4" fill="#111"/>',
  '<circle cx="359" cy="208" r="8" fill="#4b3526"/><circle cx="359" cy="208" r="4" fill="#111"/>',
  '<path d="M258 210 Q280 193 303 211" stroke="#2b1c14" stroke-width="3" fill="none"/>',
  '<path d="M337 211 Q360 193 382 210" stroke="#2b1c14" stroke-width="3" fill="none"/>',
  '<path class="nose" d="M312 205 Q306 245 298 262 Q308 274 320 272 Q332 274 342 262 Q334 245 328 205Z" fill="url(#nose)" filter="url(#soft)"/>',
  '<ellipse class="nose" cx="310" cy="268" rx="5" ry="3" fill="#6e442c"/>',
  '<ellipse class="nose" cx="330" cy="268" rx="5" ry="3" fill="#6e442c"/>',
  ...mouth,
  '<path d="M296 340 Q320 350 344 340" stroke="#a9744f" stroke-width="4" fill="none" filter="url(#soft)"/>',
]

/** A picture of somebody in front of a wall, 640 by 480, in which programs find a face. Null is the wall alone. */
export const drawFace = (look: Look | null): string => {
  const place = onHead(look ?? {})
  const turned = head(mouths[look?.smiles ? 'smiles' : 'rests']).map((shape) => {
    const at = (x: string, y: string) => {
      // Only the tip of the nose stands out, and its root stays.
      const isNose = shape.includes('class="nose"') && Number(y) > 235
      return place([Number(x), Number(y)], isNose).map((value) => value.toFixed(1))
    }
    return shape
      .replace(
        / d="([^"]+)"/,
        (_, path: string) =>
          ` d="${path.replace(/([\d.]+) ([\d.]+)/g, (__, x: string, y: string) => at(x, y).join(' '))}"`,
      )
      .replace(/cx="([\d.]+)" cy="([\d.]+)"/g, (_, x: string, y: string) => {
        const [left, top] = at(x, y)
        return `cx="${left}" cy="${top}"`
      })
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="480">${skin}
<rect width="640" height="480" fill="#8fa3ad"/>
${look ? `<g transform="rotate(${look.tilt ?? 0} 320 240)">${body}${turned.join('\n')}</g>` : ''}</svg>`
}
