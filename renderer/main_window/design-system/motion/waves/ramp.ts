/** How strong the waves are, and how fast they go, as shares of the full. */
export interface Pace {
  strength: number
  speed: number
}

const easeOut = (progress: number) => 1 - (1 - progress) ** 3

/** Leads from one pace to another in a given time, and can be turned around on the way. */
export class Ramp {
  #from: Pace
  #to: Pace
  #began = 0
  #lastsMs = 0

  constructor(pace: Pace) {
    this.#from = pace
    this.#to = pace
  }

  lead(to: Pace, now: number, lastsMs: number): void {
    this.#from = this.at(now)
    this.#to = to
    this.#began = now
    this.#lastsMs = lastsMs
  }

  at(now: number): Pace {
    const passed = this.#lastsMs > 0 ? Math.min(1, Math.max(0, (now - this.#began) / this.#lastsMs)) : 1
    const share = easeOut(passed)
    const between = (key: keyof Pace) => this.#from[key] + (this.#to[key] - this.#from[key]) * share
    return { strength: between('strength'), speed: between('speed') }
  }

  /** Arrived at a standstill: the next frame would be the same. */
  isStill(now: number): boolean {
    return this.#to.speed === 0 && now >= this.#began + this.#lastsMs
  }
}
