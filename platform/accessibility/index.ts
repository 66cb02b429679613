/** Stands in for the native module "norvanta_accessibility" on Linux. */
import { createModule } from './module.ts'

export default createModule(process.env)
