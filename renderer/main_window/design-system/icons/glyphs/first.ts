import { ArrowSquareOutIcon } from '@phosphor-icons/react/dist/csr/ArrowSquareOut'
import { CaretDownIcon } from '@phosphor-icons/react/dist/csr/CaretDown'
import { DevicesIcon } from '@phosphor-icons/react/dist/csr/Devices'
import { GlobeIcon } from '@phosphor-icons/react/dist/csr/Globe'
import { LayoutIcon } from '@phosphor-icons/react/dist/csr/Layout'
import { SidebarSimpleIcon } from '@phosphor-icons/react/dist/csr/SidebarSimple'
import { UserIcon } from '@phosphor-icons/react/dist/csr/User'
import { WarningIcon } from '@phosphor-icons/react/dist/csr/Warning'
import { WifiHighIcon } from '@phosphor-icons/react/dist/csr/WifiHigh'
import { WifiSlashIcon } from '@phosphor-icons/react/dist/csr/WifiSlash'
import { XIcon } from '@phosphor-icons/react/dist/csr/X'

/** What a window shows from its first moment on. All other icons are loaded when the first of them is shown. */
export const first = {
  closeX: XIcon,
  connectionOffline: WifiSlashIcon,
  connectionStatusOn: WifiHighIcon,
  deviceManager: DevicesIcon,
  expandArrow: CaretDownIcon,
  externalLink: ArrowSquareOutIcon,
  globe: GlobeIcon,
  sidebar: SidebarSimpleIcon,
  squaredMenu: LayoutIcon,
  user: UserIcon,
  warning: WarningIcon,
}
