import { z } from 'zod'
import { type HubEvent, type HubEventArguments, type HubEventOf, hubEvents } from '#shared/cloud'
import { locales } from '#shared/localization'
import { type RemoteEvent, type RemoteMessage, readArguments, readRemoteEvent } from '#shared/remote-control'

/** Records of the account are larger than anything that another device may say. */
const MAX_LENGTH = 16 * 1024 * 1024

const id = z.string().min(1)
const phrases = z.array(z.string())
const list = <Item extends z.ZodType>(item: Item) => z.array(item).nullish()

const step = z.looseObject({ eventType: z.string() })
const input = z.looseObject({ commands: phrases })

/** Only what is relied on is checked: the cloud may know more fields, and they are passed on. */
const profile = z.looseObject({
  id,
  name: z.string(),
  configuration: z.looseObject({
    macros: z.array(z.looseObject({ commands: phrases, events: z.array(step) })),
    commandKeyMappings: list(input),
    audioEvents: list(input),
    dictationCommands: phrases.nullish(),
    associatedPrograms: phrases.nullish(),
  }),
})

const device = z.looseObject({
  id,
  device: z.looseObject({ id, name: z.string() }),
  modifiedDate: z.string(),
  currentProfile: profile.nullish(),
  defaultProfileId: z.string().nullish(),
  customControls: list(input),
})

const organization = z.looseObject({ id, name: z.string() })
const membership = z.looseObject({ id, organizationId: id, organization })

/** The name of a peer stands in log lines, so it must be one. */
const peerSignal = z.tuple([z.string().regex(/^[\w.:=+/-]{1,200}$/), z.string()])

const schemas = {
  DeviceAdded: z.tuple([device]),
  DeviceUpdated: z.tuple([device]),
  DeviceDeleted: z.tuple([id]),
  DeviceTypeThrottleRulesUpdated: z.tuple([id, z.looseObject({})]),
  ProfileCreated: z.tuple([profile]),
  ProfileUpdated: z.tuple([profile]),
  ProfileDeleted: z.tuple([id]),
  OrganizationMembershipsUpdated: z.tuple([z.array(membership)]),
  OrganizationMembershipsDeleted: z.tuple([z.array(membership)]),
  OrganizationUpdated: z.tuple([organization]),
  UserAppInterfaceControlsUpdated: z.tuple([
    z.array(z.looseObject({ appInterfaceControlId: id, commands: phrases })),
  ]),
  DeviceCustomControlsUpdated: z.tuple([
    z.looseObject({
      deviceId: id,
      overrides: z.array(z.looseObject({ deviceTypeCustomControlId: id, commands: phrases })),
    }),
  ]),
  UserLocalePreferencesChanged: z.tuple([
    z.looseObject({
      defaultLocale: z.enum(locales.display),
      defaultVoiceLocale: z.enum(locales.voice),
    }),
  ]),
  UserEmailVerified: z.tuple([z.unknown()]),
  PeerConnectionOffer: peerSignal,
  PeerConnectionAnswer: peerSignal,
  PeerConnectionIceCandidate: peerSignal,
} satisfies Record<HubEventOf<'account' | 'peer'>, z.ZodType>

const isRemoteEvent = (name: HubEvent): name is RemoteEvent =>
  hubEvents[name].kind === 'control' || hubEvents[name].kind === 'workflow'

/** The arguments of an event, or why they are no such thing. */
export const readHubEvent = <Name extends HubEvent>(
  name: Name,
  args: readonly unknown[],
): RemoteMessage<HubEventArguments<Name>> => {
  const read = isRemoteEvent(name)
    ? readRemoteEvent(name, args)
    : readArguments(
        name,
        schemas[name as keyof typeof schemas] as z.ZodType<readonly unknown[]>,
        args,
        MAX_LENGTH,
      )
  return read as RemoteMessage<HubEventArguments<Name>>
}
