import { type DeviceCapabilities, MIN_WORKFLOW_RAM_MB, type WorkflowCapability } from '#shared/models'
import { detectDeviceCapabilities } from './capabilities.ts'

/** Memory that nobody knows is taken to be enough. */
export const workflowCapabilityOf = ({ ramMb }: Pick<DeviceCapabilities, 'ramMb'>): WorkflowCapability =>
  ramMb > 0 && ramMb < MIN_WORKFLOW_RAM_MB
    ? {
        supported: false,
        code: 'insufficient-ram',
        reason: 'AI Workflows require more memory than this device has available.',
        ramMb,
        requiredRamMb: MIN_WORKFLOW_RAM_MB,
      }
    : { supported: true }

/** Whether workflows can run on this computer. */
export const checkWorkflowCapability = async (): Promise<WorkflowCapability> =>
  workflowCapabilityOf(await detectDeviceCapabilities())
