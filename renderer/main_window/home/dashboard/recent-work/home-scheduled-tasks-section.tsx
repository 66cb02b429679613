import { useNavigate } from 'react-router'
import {
  ScheduledTaskCard,
  taskPath,
  useRecentScheduledTasks,
  useTaskActions,
} from '#renderer/projects/schedule'
import { RecentSection } from './recent-section.tsx'

const SHOWN = 3

/** The tasks that come next, after those that were missed and wait for an answer. */
export const HomeScheduledTasksSection = () => {
  const navigate = useNavigate()
  const { items, isLoaded } = useRecentScheduledTasks(SHOWN)
  const { runNow, ignoreMissed } = useTaskActions()
  return (
    <RecentSection
      name="scheduledTasks"
      icon="calendar"
      to="/scheduled-tasks"
      items={isLoaded ? items : undefined}
      renderItem={(task) => (
        <ScheduledTaskCard
          key={task.id}
          task={task}
          hideActions
          onEdit={() => void navigate(taskPath(task.id))}
          onRunNow={() => runNow(task)}
          onIgnoreMissed={() => ignoreMissed(task)}
        />
      )}
    />
  )
}
