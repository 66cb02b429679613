/** Thrown by a handler to turn a request down; the caller shows the message to a person. */
export class Refusal extends Error {
  readonly status: number

  constructor(message: string, status = 400) {
    super(message)
    this.status = status
  }
}
