import { BellIcon } from '@phosphor-icons/react/dist/csr/Bell'
import { CameraIcon } from '@phosphor-icons/react/dist/csr/Camera'
import { CameraRotateIcon } from '@phosphor-icons/react/dist/csr/CameraRotate'
import { CameraSlashIcon } from '@phosphor-icons/react/dist/csr/CameraSlash'
import { CircleIcon } from '@phosphor-icons/react/dist/csr/Circle'
import { CircleNotchIcon } from '@phosphor-icons/react/dist/csr/CircleNotch'
import { CommandIcon } from '@phosphor-icons/react/dist/csr/Command'
import { CursorClickIcon } from '@phosphor-icons/react/dist/csr/CursorClick'
import { DeviceMobileIcon } from '@phosphor-icons/react/dist/csr/DeviceMobile'
import { DeviceRotateIcon } from '@phosphor-icons/react/dist/csr/DeviceRotate'
import { GlobeHemisphereWestIcon } from '@phosphor-icons/react/dist/csr/GlobeHemisphereWest'
import { HandTapIcon } from '@phosphor-icons/react/dist/csr/HandTap'
import { JoystickIcon } from '@phosphor-icons/react/dist/csr/Joystick'
import { KeyboardIcon } from '@phosphor-icons/react/dist/csr/Keyboard'
import { MagicWandIcon } from '@phosphor-icons/react/dist/csr/MagicWand'
import { MicrophoneIcon } from '@phosphor-icons/react/dist/csr/Microphone'
import { MicrophoneSlashIcon } from '@phosphor-icons/react/dist/csr/MicrophoneSlash'
import { MicrophoneStageIcon } from '@phosphor-icons/react/dist/csr/MicrophoneStage'
import { MouseIcon } from '@phosphor-icons/react/dist/csr/Mouse'
import { NumpadIcon } from '@phosphor-icons/react/dist/csr/Numpad'
import { PauseCircleIcon } from '@phosphor-icons/react/dist/csr/PauseCircle'
import { RobotIcon } from '@phosphor-icons/react/dist/csr/Robot'
import { ScanIcon } from '@phosphor-icons/react/dist/csr/Scan'
import { ScanSmileyIcon } from '@phosphor-icons/react/dist/csr/ScanSmiley'
import { SmileyWinkIcon } from '@phosphor-icons/react/dist/csr/SmileyWink'
import { SparkleIcon } from '@phosphor-icons/react/dist/csr/Sparkle'
import { SpeakerHighIcon } from '@phosphor-icons/react/dist/csr/SpeakerHigh'
import { TreeStructureIcon } from '@phosphor-icons/react/dist/csr/TreeStructure'
import { UserFocusIcon } from '@phosphor-icons/react/dist/csr/UserFocus'
import { UserSoundIcon } from '@phosphor-icons/react/dist/csr/UserSound'
import { WarningIcon } from '@phosphor-icons/react/dist/csr/Warning'
import { WarningCircleIcon } from '@phosphor-icons/react/dist/csr/WarningCircle'
import { WaveformIcon } from '@phosphor-icons/react/dist/csr/Waveform'
import { WheelchairMotionIcon } from '@phosphor-icons/react/dist/csr/WheelchairMotion'

/** How people control the computer, and what shows its state. */
export const controls = {
  ai: MagicWandIcon,
  alert: WarningCircleIcon,
  automation: TreeStructureIcon,
  camera: CameraIcon,
  cameraBaselineHide: ScanIcon,
  cameraBaselineShow: ScanSmileyIcon,
  cameraOff: CameraSlashIcon,
  cameraPause: PauseCircleIcon,
  cameraSwitch: CameraRotateIcon,
  circle: CircleIcon,
  circleNotch: CircleNotchIcon,
  command: CommandIcon,
  commandGlobal: GlobeHemisphereWestIcon,
  computerMouse: MouseIcon,
  cursorClick: CursorClickIcon,
  dictationOn: MicrophoneStageIcon,
  dictationPlay: MicrophoneStageIcon,
  faceExpression: SmileyWinkIcon,
  headMovement: UserFocusIcon,
  iphone: DeviceMobileIcon,
  joystick: JoystickIcon,
  keyboard: KeyboardIcon,
  microphone: MicrophoneIcon,
  microphoneOff: MicrophoneSlashIcon,
  motionControl: DeviceRotateIcon,
  mouse: MouseIcon,
  notification: BellIcon,
  robot: RobotIcon,
  sparkles: SparkleIcon,
  speaker: SpeakerHighIcon,
  touchpad: NumpadIcon,
  virtualButton: HandTapIcon,
  voice: WaveformIcon,
  voiceControl: UserSoundIcon,
  warningTriangle: WarningIcon,
  wheelchairMotion: WheelchairMotionIcon,
}
