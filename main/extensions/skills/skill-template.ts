/** "weekly-report" becomes "Weekly Report". */
const titleOf = (name: string): string =>
  name
    .split('-')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')

/** The instructions of a skill for which nobody has written any yet. */
export const skillTemplate = (name: string, description: string): string => `# ${titleOf(name)}

${description}

## When to use this skill
Describe the situations where the assistant should reach for this skill. Be concrete — mention the
kinds of requests, apps, or file types involved. The assistant matches the request against this and
the description above, so specific wording here improves how reliably the skill is picked.

## Steps
1. State the first thing to do.
2. Then the next step. Keep steps short and in order.
3. Continue until the task is done.

## Tips & best practices
- Note any do's and don'ts the assistant should follow.
- Keep instructions focused; link out to reference files for long detail.

## Example
Show one short example of a request this skill handles and the ideal outcome.`
