import { type FormEvent, type ReactNode, useId, useState } from 'react'

/** One thing that can be sent, with its button. */
export const SendCard = ({
  title,
  action,
  isReady = true,
  children,
  onSend,
}: {
  readonly title: string
  readonly action: string
  readonly isReady?: boolean
  readonly children: ReactNode
  readonly onSend: () => Promise<unknown>
}) => {
  const id = useId()
  const [isSending, setIsSending] = useState(false)
  const send = async (event: FormEvent) => {
    event.preventDefault()
    setIsSending(true)
    await onSend().finally(() => setIsSending(false))
  }
  return (
    <form className="card" aria-labelledby={id} onSubmit={(event) => void send(event)}>
      <h2 id={id}>{title}</h2>
      {children}
      <button type="submit" disabled={!isReady || isSending}>
        {action}
      </button>
    </form>
  )
}
