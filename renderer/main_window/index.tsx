import { mountRoot } from './app/mount-root.tsx'
import { startProblemReports } from './app/problem-reports.ts'

startProblemReports()
await mountRoot()
