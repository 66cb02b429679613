import { handleIpcInvoke } from '#main/shell/ipc'
import { checkWorkflowCapability, detectDeviceCapabilities } from '../device/index.ts'

/** Tells windows what models and workflows have here; they can't look themselves. */
export const registerCapabilityRequests = (): void => {
  handleIpcInvoke('models-capabilities', () => detectDeviceCapabilities())
  handleIpcInvoke('models-workflow-capability', checkWorkflowCapability)
}
