/** Runs an application's folder, as the desktop framework's own program does. */
import { run } from './start/run.ts'

await run(process.argv.slice(2))
