import { mountRoot } from './app/mount-root.tsx'
import { startProblemReports } from './app/problem-reports.ts'

startProblemReports()
// Pages import from this very module's file: awaited here, they would wait for it and it for them.
void mountRoot()
