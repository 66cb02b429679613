import { ArrowDownIcon } from '@phosphor-icons/react/dist/csr/ArrowDown'
import { ArrowElbowDownLeftIcon } from '@phosphor-icons/react/dist/csr/ArrowElbowDownLeft'
import { ArrowsClockwiseIcon } from '@phosphor-icons/react/dist/csr/ArrowsClockwise'
import { ArrowsInSimpleIcon } from '@phosphor-icons/react/dist/csr/ArrowsInSimple'
import { ArrowUpIcon } from '@phosphor-icons/react/dist/csr/ArrowUp'
import { CaretLeftIcon } from '@phosphor-icons/react/dist/csr/CaretLeft'
import { CaretRightIcon } from '@phosphor-icons/react/dist/csr/CaretRight'
import { CaretUpIcon } from '@phosphor-icons/react/dist/csr/CaretUp'
import { CheckIcon } from '@phosphor-icons/react/dist/csr/Check'
import { CheckCircleIcon } from '@phosphor-icons/react/dist/csr/CheckCircle'
import { CopyIcon } from '@phosphor-icons/react/dist/csr/Copy'
import { CopySimpleIcon } from '@phosphor-icons/react/dist/csr/CopySimple'
import { DotsThreeIcon } from '@phosphor-icons/react/dist/csr/DotsThree'
import { DownloadSimpleIcon } from '@phosphor-icons/react/dist/csr/DownloadSimple'
import { EyeIcon } from '@phosphor-icons/react/dist/csr/Eye'
import { EyeSlashIcon } from '@phosphor-icons/react/dist/csr/EyeSlash'
import { FloppyDiskIcon } from '@phosphor-icons/react/dist/csr/FloppyDisk'
import { HammerIcon } from '@phosphor-icons/react/dist/csr/Hammer'
import { LinkIcon } from '@phosphor-icons/react/dist/csr/Link'
import { LinkBreakIcon } from '@phosphor-icons/react/dist/csr/LinkBreak'
import { MagnifyingGlassIcon } from '@phosphor-icons/react/dist/csr/MagnifyingGlass'
import { NotePencilIcon } from '@phosphor-icons/react/dist/csr/NotePencil'
import { PaperPlaneRightIcon } from '@phosphor-icons/react/dist/csr/PaperPlaneRight'
import { PaperPlaneTiltIcon } from '@phosphor-icons/react/dist/csr/PaperPlaneTilt'
import { PauseIcon } from '@phosphor-icons/react/dist/csr/Pause'
import { PencilSimpleIcon } from '@phosphor-icons/react/dist/csr/PencilSimple'
import { PlayIcon } from '@phosphor-icons/react/dist/csr/Play'
import { PlugsIcon } from '@phosphor-icons/react/dist/csr/Plugs'
import { PlusIcon } from '@phosphor-icons/react/dist/csr/Plus'
import { ProhibitIcon } from '@phosphor-icons/react/dist/csr/Prohibit'
import { RecordIcon } from '@phosphor-icons/react/dist/csr/Record'
import { RepeatIcon } from '@phosphor-icons/react/dist/csr/Repeat'
import { RowsPlusBottomIcon } from '@phosphor-icons/react/dist/csr/RowsPlusBottom'
import { ShareNetworkIcon } from '@phosphor-icons/react/dist/csr/ShareNetwork'
import { SignOutIcon } from '@phosphor-icons/react/dist/csr/SignOut'
import { StopIcon } from '@phosphor-icons/react/dist/csr/Stop'
import { TextAlignLeftIcon } from '@phosphor-icons/react/dist/csr/TextAlignLeft'
import { ThumbsDownIcon } from '@phosphor-icons/react/dist/csr/ThumbsDown'
import { ThumbsUpIcon } from '@phosphor-icons/react/dist/csr/ThumbsUp'
import { TranslateIcon } from '@phosphor-icons/react/dist/csr/Translate'
import { TrashIcon } from '@phosphor-icons/react/dist/csr/Trash'
import { XIcon } from '@phosphor-icons/react/dist/csr/X'
import { XCircleIcon } from '@phosphor-icons/react/dist/csr/XCircle'

/** What people do, and where it leads. */
export const actions = {
  addRow: RowsPlusBottomIcon,
  back: CaretLeftIcon,
  build: HammerIcon,
  cancel: ProhibitIcon,
  cancel2: XCircleIcon,
  check: CheckIcon,
  checkCircle: CheckCircleIcon,
  close: XIcon,
  collapseArrow: CaretUpIcon,
  compress: ArrowsInSimpleIcon,
  connect: PlugsIcon,
  createOrder: NotePencilIcon,
  delete: TrashIcon,
  downLeftArrow: ArrowElbowDownLeftIcon,
  download: DownloadSimpleIcon,
  duplicate: CopyIcon,
  edit: PencilSimpleIcon,
  eye: EyeIcon,
  forward: CaretRightIcon,
  hide: EyeSlashIcon,
  link: LinkIcon,
  linkBreak: LinkBreakIcon,
  logout: SignOutIcon,
  more: DotsThreeIcon,
  moveDown: ArrowDownIcon,
  moveUp: ArrowUpIcon,
  pause: PauseIcon,
  pause2: PauseIcon,
  play: PlayIcon,
  plus: PlusIcon,
  plusLight: PlusIcon,
  plusSimple: PlusIcon,
  preview: EyeIcon,
  previous: CaretLeftIcon,
  recordWorkflow: RecordIcon,
  repeat: RepeatIcon,
  replicateRows: CopySimpleIcon,
  save: FloppyDiskIcon,
  search: MagnifyingGlassIcon,
  send: PaperPlaneRightIcon,
  sent: PaperPlaneTiltIcon,
  share: ShareNetworkIcon,
  stop: StopIcon,
  summarize: TextAlignLeftIcon,
  switchSimple: CheckCircleIcon,
  sync: ArrowsClockwiseIcon,
  thumbsDown: ThumbsDownIcon,
  thumbsUp: ThumbsUpIcon,
  translate: TranslateIcon,
}
