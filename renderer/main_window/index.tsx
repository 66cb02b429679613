import { mountRoot } from './app/start/mount-root.tsx'
import { startProblemReports } from './app/start/problem-reports.ts'

startProblemReports()
// Pages import from this very module's file: awaited here, they would wait for it and it for them.
void mountRoot()
