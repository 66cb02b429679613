import { useId, useState } from 'react'
import type { UserDeviceProfile } from '#shared/devices'
import { useRemote, useRemoteState } from '../context.ts'
import { texts } from '../texts.ts'
import { SendCard } from './card.tsx'
import { Field } from './field.tsx'

/** Which profile the device uses, and a quick way to teach it a phrase. */
export const ProfileCard = () => {
  const remote = useRemote()
  const id = useId()
  const profiles = useRemoteState((state) => state.profiles)
  const publicProfiles = useRemoteState((state) => state.publicProfiles)
  const device = useRemoteState(({ devices, chosenId }) => devices.find((other) => other.id === chosenId))
  const [selected, setSelected] = useState<string | null>(null)
  const [phrase, setPhrase] = useState('')
  const [text, setText] = useState('')
  const usedId = device?.currentProfile?.id ?? device?.defaultProfileId ?? ''
  const all = [...profiles, ...publicProfiles]
  const profile = all.find((other) => other.id === (selected ?? usedId)) ?? all[0]
  const options = (list: readonly UserDeviceProfile[]) =>
    list.map((option) => (
      <option key={option.id} value={option.id}>
        {option.name}
      </option>
    ))
  return (
    <div className="card">
      <SendCard
        title={texts.profile}
        action={texts.useProfile}
        isReady={profile !== undefined && profile.id !== usedId}
        onSend={async () => profile && remote.chooseProfile(profile)}
      >
        <div className="field">
          <label htmlFor={id} className="unseen">
            {texts.profile}
          </label>
          <select id={id} value={profile?.id} onChange={({ target }) => setSelected(target.value)}>
            <optgroup label={texts.own}>{options(profiles)}</optgroup>
            <optgroup label={texts.public}>{options(publicProfiles)}</optgroup>
          </select>
        </div>
      </SendCard>
      {profile && !profile.isPublic && (
        <SendCard
          title={profile.name}
          action={texts.addPhrase}
          isReady={phrase.trim() !== '' && text !== ''}
          onSend={async () => {
            if (!(await remote.addPhrase(profile, phrase.trim(), text))) return
            // What was written meanwhile is the next one.
            setPhrase((now) => (now === phrase ? '' : now))
            setText((now) => (now === text ? '' : now))
          }}
        >
          <Field label={texts.newPhrase} value={phrase} onChange={setPhrase} />
          <Field label={texts.newText} value={text} onChange={setText} />
        </SendCard>
      )}
    </div>
  )
}
