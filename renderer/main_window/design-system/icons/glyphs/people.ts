import { BuildingsIcon } from '@phosphor-icons/react/dist/csr/Buildings'
import { ClockUserIcon } from '@phosphor-icons/react/dist/csr/ClockUser'
import { CreditCardIcon } from '@phosphor-icons/react/dist/csr/CreditCard'
import { KeyIcon } from '@phosphor-icons/react/dist/csr/Key'
import { LockKeyIcon } from '@phosphor-icons/react/dist/csr/LockKey'
import { UserGearIcon } from '@phosphor-icons/react/dist/csr/UserGear'
import { UserMinusIcon } from '@phosphor-icons/react/dist/csr/UserMinus'
import { UserPlusIcon } from '@phosphor-icons/react/dist/csr/UserPlus'
import { UsersIcon } from '@phosphor-icons/react/dist/csr/Users'
import { UsersThreeIcon } from '@phosphor-icons/react/dist/csr/UsersThree'

/** People and what they may do. */
export const people = {
  orgAdmin: UserGearIcon,
  orgAuthClient: KeyIcon,
  orgCompany: BuildingsIcon,
  orgDeleteUser: UserMinusIcon,
  orgInvite: UserPlusIcon,
  orgInviteExpired: ClockUserIcon,
  orgMembers: UsersThreeIcon,
  orgPermissions: LockKeyIcon,
  orgTransaction: CreditCardIcon,
  userGroups: UsersIcon,
}
