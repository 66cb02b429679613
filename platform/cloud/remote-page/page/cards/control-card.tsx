import { useId, useState } from 'react'
import { LocalDeviceControlIds, RemoteDeviceControlIds } from '#shared/commands'
import { useRemote } from '../context.ts'
import { texts } from '../texts.ts'
import { SendCard } from './card.tsx'
import { Field } from './field.tsx'

const ids = [...Object.values(RemoteDeviceControlIds), ...Object.values(LocalDeviceControlIds)]

/** "norvanta-open-app" as people read it: the ids are plain English words. */
const readable = (id: string): string => {
  const words = id.replace('norvanta-', '').replaceAll('-', ' ')
  return words.charAt(0).toUpperCase() + words.slice(1)
}

export const ControlCard = () => {
  const remote = useRemote()
  const id = useId()
  const [control, setControl] = useState<string>(RemoteDeviceControlIds.NorvantaOpenApp)
  const [value, setValue] = useState('')
  return (
    <SendCard
      title={texts.control}
      action={texts.runControl}
      onSend={() =>
        remote.runControl({
          appInterfaceControlId: control,
          command: readable(control).toLowerCase(),
          ...(value.trim() && { additionalCommandValue: value.trim() }),
        })
      }
    >
      <div className="field">
        <label htmlFor={id} className="unseen">
          {texts.control}
        </label>
        <select id={id} value={control} onChange={({ target }) => setControl(target.value)}>
          {ids.map((option) => (
            <option key={option} value={option}>
              {readable(option)}
            </option>
          ))}
        </select>
      </div>
      <Field label={texts.value} hint={texts.valueHint} value={value} onChange={setValue} />
    </SendCard>
  )
}
