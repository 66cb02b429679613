import { AmazonLogoIcon } from '@phosphor-icons/react/dist/csr/AmazonLogo'
import { AppStoreLogoIcon } from '@phosphor-icons/react/dist/csr/AppStoreLogo'
import { BrowserIcon } from '@phosphor-icons/react/dist/csr/Browser'
import { CalendarIcon } from '@phosphor-icons/react/dist/csr/Calendar'
import { CheckSquareIcon } from '@phosphor-icons/react/dist/csr/CheckSquare'
import { CrosshairIcon } from '@phosphor-icons/react/dist/csr/Crosshair'
import { CubeIcon } from '@phosphor-icons/react/dist/csr/Cube'
import { DiscordLogoIcon } from '@phosphor-icons/react/dist/csr/DiscordLogo'
import { FileDocIcon } from '@phosphor-icons/react/dist/csr/FileDoc'
import { GithubLogoIcon } from '@phosphor-icons/react/dist/csr/GithubLogo'
import { GoogleChromeLogoIcon } from '@phosphor-icons/react/dist/csr/GoogleChromeLogo'
import { GoogleLogoIcon } from '@phosphor-icons/react/dist/csr/GoogleLogo'
import { GooglePlayLogoIcon } from '@phosphor-icons/react/dist/csr/GooglePlayLogo'
import { GridFourIcon } from '@phosphor-icons/react/dist/csr/GridFour'
import { InfinityIcon } from '@phosphor-icons/react/dist/csr/Infinity'
import { LinkedinLogoIcon } from '@phosphor-icons/react/dist/csr/LinkedinLogo'
import { MicrosoftExcelLogoIcon } from '@phosphor-icons/react/dist/csr/MicrosoftExcelLogo'
import { MicrosoftOutlookLogoIcon } from '@phosphor-icons/react/dist/csr/MicrosoftOutlookLogo'
import { MicrosoftPowerpointLogoIcon } from '@phosphor-icons/react/dist/csr/MicrosoftPowerpointLogo'
import { MicrosoftTeamsLogoIcon } from '@phosphor-icons/react/dist/csr/MicrosoftTeamsLogo'
import { MicrosoftWordLogoIcon } from '@phosphor-icons/react/dist/csr/MicrosoftWordLogo'
import { NotebookIcon } from '@phosphor-icons/react/dist/csr/Notebook'
import { SkullIcon } from '@phosphor-icons/react/dist/csr/Skull'
import { SlackLogoIcon } from '@phosphor-icons/react/dist/csr/SlackLogo'
import { SlideshowIcon } from '@phosphor-icons/react/dist/csr/Slideshow'
import { SpotifyLogoIcon } from '@phosphor-icons/react/dist/csr/SpotifyLogo'
import { TableIcon } from '@phosphor-icons/react/dist/csr/Table'
import { TwitchLogoIcon } from '@phosphor-icons/react/dist/csr/TwitchLogo'
import { VideoCameraIcon } from '@phosphor-icons/react/dist/csr/VideoCamera'
import { VideoConferenceIcon } from '@phosphor-icons/react/dist/csr/VideoConference'
import { YoutubeLogoIcon } from '@phosphor-icons/react/dist/csr/YoutubeLogo'

/** Other programs and services. Where the set has no mark of one, what it is for stands in. */
export const apps = {
  amazon: AmazonLogoIcon,
  appStore: AppStoreLogoIcon,
  callOfDutyBlackOps3: CrosshairIcon,
  chrome: GoogleChromeLogoIcon,
  discord: DiscordLogoIcon,
  doomLogo: SkullIcon,
  github: GithubLogoIcon,
  google: GoogleLogoIcon,
  googleCalendar: CalendarIcon,
  googleDocs: FileDocIcon,
  googleMeet: VideoCameraIcon,
  googlePlay: GooglePlayLogoIcon,
  googleSheets: TableIcon,
  googleSlides: SlideshowIcon,
  linkedin: LinkedinLogoIcon,
  microsoftEdge: BrowserIcon,
  microsoftExcel: MicrosoftExcelLogoIcon,
  microsoftOnenote: NotebookIcon,
  microsoftOutlook: MicrosoftOutlookLogoIcon,
  microsoftPowerpoint: MicrosoftPowerpointLogoIcon,
  microsoftTeams2019: MicrosoftTeamsLogoIcon,
  microsoftToDoApp: CheckSquareIcon,
  microsoftWord: MicrosoftWordLogoIcon,
  office365: GridFourIcon,
  slack: SlackLogoIcon,
  spotify: SpotifyLogoIcon,
  twitch: TwitchLogoIcon,
  unity: CubeIcon,
  visualStudio: InfinityIcon,
  youtube: YoutubeLogoIcon,
  zoom: VideoConferenceIcon,
}
