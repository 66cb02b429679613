import type { AccessibilityElement } from '#shared/accessibility'

/** Keys or a text on their way to the person's program. */
export type KeyboardAct =
  | { readonly type: 'keys'; readonly keys: readonly string[] }
  /** The field is missing while nobody can tell what has the focus. */
  | { readonly type: 'text'; readonly text: string; readonly field: AccessibilityElement | undefined }

/** Is told what Norvanta does in the person's program. */
export interface ActFollower {
  /** `done` tells whether all of it got there. */
  personActs(act: KeyboardAct, done: Promise<boolean>): void
  /** Until it settles, keys and clicks are those of the assistant. */
  assistantActs(done: Promise<unknown>): void
}

/** Tells what is done for the person, apart from what the assistant does on its own. */
export class DoneActs {
  readonly #followers = new Set<ActFollower>()
  #assistantsActs = 0

  /** Returns the function that ends it. */
  follow(follower: ActFollower): () => void {
    this.#followers.add(follower)
    return () => this.#followers.delete(follower)
  }

  /** The act is only described when somebody follows. */
  tell(describe: () => KeyboardAct, done: Promise<boolean>): Promise<boolean> {
    if (this.#followers.size > 0 && this.#assistantsActs === 0) {
      const act = describe()
      for (const follower of this.#followers) follower.personActs(act, done)
    }
    return done
  }

  async forAssistant<Result>(act: () => Promise<Result>): Promise<Result> {
    this.#assistantsActs++
    const done = act().finally(() => this.#assistantsActs--)
    const settled = done.catch(() => undefined)
    for (const follower of this.#followers) follower.assistantActs(settled)
    return done
  }
}
