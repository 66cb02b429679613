import { LocalDeviceControlIds as local, RemoteDeviceControlIds as remote } from './built-in-controls.ts'

/**
 * The built-in controls that something carries out, and who does. Their phrases are taken as commands; any
 * other phrase counts as an unknown text and comes back to whoever wrote it. A subsystem adds the line of its
 * own.
 */
const offered: Readonly<Record<string, readonly string[]>> = {
  programs: [
    remote.NorvantaOpenApp,
    local.NorvantaCloseApp,
    local.NorvantaMinimizeApp,
    local.NorvantaMaximizeApp,
    local.NorvantaCloseFocusedApp,
  ],
  profiles: [local.NorvantaChangeProfile],
  panel: [local.NorvantaOpenPanel, local.NorvantaClosePanel, local.NorvantaPasteBackgroundEntry],
  voice: [
    local.NorvantaPauseVoiceControls,
    local.NorvantaResumeVoiceControls,
    local.NorvantaStartDictation,
    local.NorvantaStopDictation,
    local.NorvantaStartOptimisticMode,
    local.NorvantaStopOptimisticMode,
  ],
  camera: [
    local.NorvantaPauseCamera,
    local.NorvantaResumeCamera,
    local.NorvantaUpdateCameraBaseline,
    local.NorvantaSwitchCamera,
  ],
  accessibility: [local.NorvantaClickByName],
  texts: [
    local.NorvantaGenerateText,
    local.NorvantaRewriteText,
    local.NorvantaSummarizeText,
    local.NorvantaTranslateText,
    local.NorvantaStopGenerateText,
  ],
}

const builtIn: readonly string[] = [...Object.values(local), ...Object.values(remote)]

/** Whether saying this control has an effect. Devices carry out their own ones, which we don't know. */
export const isControlOffered = ({ id }: { readonly id: string }): boolean =>
  !builtIn.includes(id) || Object.values(offered).some((ids) => ids.includes(id))

/** Whether a control is about the camera, which not every account uses. */
export const isCameraControl = ({ id }: { readonly id: string }): boolean =>
  offered.camera?.includes(id) ?? false
