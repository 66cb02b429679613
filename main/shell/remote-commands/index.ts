/** What other devices have this computer do, whichever way it comes. */
export { RemoteCommands } from './remote-commands.ts'
