import { AppWindowIcon } from '@phosphor-icons/react/dist/csr/AppWindow'
import { ArticleIcon } from '@phosphor-icons/react/dist/csr/Article'
import { BookOpenIcon } from '@phosphor-icons/react/dist/csr/BookOpen'
import { BooksIcon } from '@phosphor-icons/react/dist/csr/Books'
import { CalendarBlankIcon } from '@phosphor-icons/react/dist/csr/CalendarBlank'
import { CalendarDotIcon } from '@phosphor-icons/react/dist/csr/CalendarDot'
import { CalendarDotsIcon } from '@phosphor-icons/react/dist/csr/CalendarDots'
import { ChartLineUpIcon } from '@phosphor-icons/react/dist/csr/ChartLineUp'
import { ChatCircleIcon } from '@phosphor-icons/react/dist/csr/ChatCircle'
import { ChatsCircleIcon } from '@phosphor-icons/react/dist/csr/ChatsCircle'
import { ClipboardIcon } from '@phosphor-icons/react/dist/csr/Clipboard'
import { ClockCounterClockwiseIcon } from '@phosphor-icons/react/dist/csr/ClockCounterClockwise'
import { CodeIcon } from '@phosphor-icons/react/dist/csr/Code'
import { DiscoBallIcon } from '@phosphor-icons/react/dist/csr/DiscoBall'
import { EnvelopeIcon } from '@phosphor-icons/react/dist/csr/Envelope'
import { FilesIcon } from '@phosphor-icons/react/dist/csr/Files'
import { FileTextIcon } from '@phosphor-icons/react/dist/csr/FileText'
import { FlagIcon } from '@phosphor-icons/react/dist/csr/Flag'
import { FolderIcon } from '@phosphor-icons/react/dist/csr/Folder'
import { FolderOpenIcon } from '@phosphor-icons/react/dist/csr/FolderOpen'
import { FolderPlusIcon } from '@phosphor-icons/react/dist/csr/FolderPlus'
import { GameControllerIcon } from '@phosphor-icons/react/dist/csr/GameController'
import { GearSixIcon } from '@phosphor-icons/react/dist/csr/GearSix'
import { GitBranchIcon } from '@phosphor-icons/react/dist/csr/GitBranch'
import { HeartIcon } from '@phosphor-icons/react/dist/csr/Heart'
import { HouseIcon } from '@phosphor-icons/react/dist/csr/House'
import { ImageIcon } from '@phosphor-icons/react/dist/csr/Image'
import { LightbulbIcon } from '@phosphor-icons/react/dist/csr/Lightbulb'
import { LightningIcon } from '@phosphor-icons/react/dist/csr/Lightning'
import { ListChecksIcon } from '@phosphor-icons/react/dist/csr/ListChecks'
import { NoteIcon } from '@phosphor-icons/react/dist/csr/Note'
import { PaletteIcon } from '@phosphor-icons/react/dist/csr/Palette'
import { PlugsConnectedIcon } from '@phosphor-icons/react/dist/csr/PlugsConnected'
import { PresentationChartIcon } from '@phosphor-icons/react/dist/csr/PresentationChart'
import { PuzzlePieceIcon } from '@phosphor-icons/react/dist/csr/PuzzlePiece'
import { QuestionIcon } from '@phosphor-icons/react/dist/csr/Question'
import { ShieldCheckIcon } from '@phosphor-icons/react/dist/csr/ShieldCheck'
import { SlidersHorizontalIcon } from '@phosphor-icons/react/dist/csr/SlidersHorizontal'
import { SquaresFourIcon } from '@phosphor-icons/react/dist/csr/SquaresFour'
import { StackIcon } from '@phosphor-icons/react/dist/csr/Stack'
import { StarIcon } from '@phosphor-icons/react/dist/csr/Star'
import { TerminalIcon } from '@phosphor-icons/react/dist/csr/Terminal'
import { TextTIcon } from '@phosphor-icons/react/dist/csr/TextT'
import { TimerIcon } from '@phosphor-icons/react/dist/csr/Timer'
import { WrenchIcon } from '@phosphor-icons/react/dist/csr/Wrench'

/** Places, papers and tools. */
export const things = {
  calendar: CalendarBlankIcon,
  calendarDot: CalendarDotIcon,
  calendarDots: CalendarDotsIcon,
  chat: ChatCircleIcon,
  clipboard: ClipboardIcon,
  code: CodeIcon,
  communicate: ChatsCircleIcon,
  dataSecure: ShieldCheckIcon,
  details: ArticleIcon,
  discoball: DiscoBallIcon,
  files: FilesIcon,
  fileText: FileTextIcon,
  flag: FlagIcon,
  folder: FolderIcon,
  folderOpen: FolderOpenIcon,
  folderPlus: FolderPlusIcon,
  futures: ChartLineUpIcon,
  game: GameControllerIcon,
  heart: HeartIcon,
  help: QuestionIcon,
  history: ClockCounterClockwiseIcon,
  home: HouseIcon,
  hub: PuzzlePieceIcon,
  idea: LightbulbIcon,
  iosPhotos: ImageIcon,
  layers: StackIcon,
  library: BooksIcon,
  lightning: LightningIcon,
  listChecks: ListChecksIcon,
  mail: EnvelopeIcon,
  mcp: PlugsConnectedIcon,
  notes: NoteIcon,
  palette: PaletteIcon,
  presentationChart: PresentationChartIcon,
  purchaseOrder: SlidersHorizontalIcon,
  read: BookOpenIcon,
  settings: GearSixIcon,
  squaresFour: SquaresFourIcon,
  star: StarIcon,
  terminal: TerminalIcon,
  textT: TextTIcon,
  timer: TimerIcon,
  tools: WrenchIcon,
  variant: GitBranchIcon,
  virtualApps: AppWindowIcon,
}
