import { useState } from 'react'
import type { WorkflowRemoteQuestion, WorkflowRemoteStatus } from '#shared/cloud'
import { useRemote, useRemoteState } from '../context.ts'
import { texts } from '../texts.ts'
import { SendCard } from './card.tsx'
import { Field } from './field.tsx'

/** Starts a workflow on the device and shows how it fares. */
export const WorkflowCard = () => {
  const remote = useRemote()
  const workflow = useRemoteState(({ workflows, chosenId }) => workflows[chosenId ?? ''])
  const [goal, setGoal] = useState('')
  return (
    <div className="card">
      <SendCard
        title={texts.workflow}
        action={texts.startWorkflow}
        isReady={goal.trim() !== ''}
        onSend={() => remote.startWorkflow(goal.trim())}
      >
        <Field label={texts.goal} isLong value={goal} onChange={setGoal} />
      </SendCard>
      <div className="row">
        <button type="button" className="second" onClick={() => void remote.stopWorkflow()}>
          {texts.stopWorkflow}
        </button>
        <button type="button" className="second" onClick={() => void remote.askForStatus()}>
          {texts.askStatus}
        </button>
      </div>
      {workflow?.status && <Status status={workflow.status} isWaiting={workflow.question !== undefined} />}
      {workflow?.question && <Question key={workflow.question.requestId} question={workflow.question} />}
    </div>
  )
}

interface StatusProps {
  readonly status: WorkflowRemoteStatus
  /** For an answer. A device doesn't call that running. */
  readonly isWaiting: boolean
}

const Status = ({ status, isWaiting }: StatusProps) => {
  const isRunning = status.isRunning || isWaiting
  return (
    <div className="workflow" role="status">
      <p className={isRunning ? 'state on' : 'state'}>{isRunning ? texts.running : texts.idle}</p>
      <ol>
        {(status.steps ?? []).map(({ id, title }) => (
          <li key={id}>{title}</li>
        ))}
      </ol>
    </div>
  )
}

const Question = ({ question }: { readonly question: WorkflowRemoteQuestion }) => {
  const remote = useRemote()
  const [answers, setAnswers] = useState<Record<string, string>>({})
  return (
    <SendCard
      title={question.prompt}
      action={texts.answer}
      onSend={() => remote.answer(question.requestId, answers)}
    >
      {question.fields.map(({ id, title, placeholder }) => (
        <Field
          key={id}
          label={title ?? question.prompt}
          hint={placeholder ?? undefined}
          value={answers[id] ?? ''}
          onChange={(value) => setAnswers({ ...answers, [id]: value })}
        />
      ))}
    </SendCard>
  )
}
