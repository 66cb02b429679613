/** What other devices have this computer do, whichever way it comes. */
export { CommandCounter } from './command-counter.ts'
export { RemoteCommands } from './remote-commands.ts'
