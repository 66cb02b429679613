/** How windows see and change projects. */
export { ProjectsChannel } from './projects-channel.ts'
