import { registry } from '../topics.ts'

/** Ends every subscription, for tests that share their modules. */
export const forgetSubscriptions = (): void => {
  for (const subscriptions of Object.values(registry)) subscriptions.length = 0
}
