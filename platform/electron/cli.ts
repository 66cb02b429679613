/** Runs an application's folder, as the desktop framework's own program does. */
import { run } from './start/run.ts'

try {
  await run(process.argv.slice(2))
} catch (error) {
  // An application that listens for failures would otherwise stay, without a window, for ever.
  console.error(error)
  process.exit(1)
}
