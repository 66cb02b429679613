/** What stands in a window or page until there is something to show. */
export { SpacedProgress } from './centered-screen.ts'
export { LoadingScreen } from './loading-screen.tsx'
export { SplashScreen } from './splash-screen.tsx'
