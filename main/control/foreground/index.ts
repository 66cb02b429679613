export { ForegroundAppListener } from './foreground-app-listener.ts'
