import { useRemoteState } from './context.ts'
import { locale, texts } from './texts.ts'

const time = new Intl.DateTimeFormat(locale, { timeStyle: 'medium' })
const marks = { sent: texts.sent, failed: texts.failed, news: '' }

/** What was sent and what came back, newest first. */
export const ActivityList = () => {
  const activity = useRemoteState((state) => state.activity)
  return (
    <section className="card" aria-labelledby="activity">
      <h2 id="activity">{texts.activity}</h2>
      {activity.length === 0 && <p className="hint">{texts.noActivity}</p>}
      <div role="log" aria-labelledby="activity">
        <ol className="activity">
          {activity.map(({ id, at, kind, text }) => (
            <li key={id} className={kind}>
              <time dateTime={at.toISOString()}>{time.format(at)}</time>
              <span>
                {marks[kind] && <strong>{marks[kind]} </strong>}
                {text}
              </span>
            </li>
          ))}
        </ol>
      </div>
    </section>
  )
}
