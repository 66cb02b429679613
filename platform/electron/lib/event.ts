export interface Preventable {
  preventDefault(): void
  readonly defaultPrevented: boolean
}

/** The first argument of listeners: it can be prevented and carries what the event is about. */
export const eventWith = <Details extends object>(details: Details): Preventable & Details => {
  let prevented = false
  const event = {
    ...details,
    preventDefault: () => {
      prevented = true
    },
  }
  return Object.defineProperty(event, 'defaultPrevented', {
    get: () => prevented,
    enumerable: true,
  }) as Preventable & Details
}
